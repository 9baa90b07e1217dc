// Products and their parts. Each part becomes an element of its own. A whole without a body, as most curtain walls and
// stairs are, becomes an element that holds them together.
#include "module/common/NamedAttributes.h"
#include "module/import/creation/AggregateElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/CategoryChoice.h"
#include "host/base/Err.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/RepresentationChoice.h"

namespace {

// The walk has been through what is in a building or storey.
IFCHandleSet getRelationsToParts(const IFCAnyHandle& whole) {
    IFCHandleSet relations;
    if (!whole.isType(IFCEntityType::IfcSpatialStructureElement)) whole.getIfExist("IsDecomposedBy", relations);
    return relations;
}

std::vector<ElementCreatorId> findParts(const IFCAnyHandle& whole) {
    std::vector<ElementCreatorId> parts;
    for (const IFCAnyHandle& relation : getRelationsToParts(whole))
        for (const IFCAnyHandle& part : getRelatedObjects(relation))
            if (part.isType(IFCEntityType::IfcProduct)) parts.push_back(part.stepId());
    return parts;
}

Err addAggregate(const IFCAnyHandle& whole, ImportSession& session, const ProductImportOptions& options, ElementId category,
                 std::unique_ptr<AggregateElementCreator> creator) {
    if (Err err = processIFCPropertyDefinitions(session, whole, creator->getProperties())) return err;
    keepExportClass(whole, category, *session.getDocument(), creator->getProperties());
    keepOwnAttributes(whole, creator->getProperties());
    creator->setName(whole.getString("Name"));
    creator->setLevelCreatorId(options.level);
    creator->setParts(findParts(whole));
    session.getElemCreatorSet().addCreator(whole.stepId(), std::move(creator));
    return 0;
}

}  // namespace

Err importDecomposedParts(const IFCAnyHandle& product, ImportSession& session, const ProductImportOptions& options) {
    const IFCHandleSet relations = getRelationsToParts(product);
    if (relations.empty()) return 0;    // as for nearly all products
    ProductImportOptions parts = optionsInside(options, options.container);
    // The slabs of a staircase are its landings.
    parts.useTypeImporter = !product.isType(IFCEntityType::IfcStair) && !product.isType(IFCEntityType::IfcRamp);
    // The panels of a curtain wall may come in units.
    parts.aggregate = options.aggregate.isType(IFCEntityType::IfcCurtainWall) ? options.aggregate : product;
    parts.openingsOfWhole = getBodyRepresentation(product).hasValue() ? options.openingsOfWhole : readOpeningsOfWhole(product, session, options.openingsOfWhole);
    for (const IFCAnyHandle& relation : relations)
        for (const IFCAnyHandle& part : getRelatedObjects(relation))
            if (importPart(part, session, parts) == kImportCancelled) return kImportCancelled;
    warnOfIdleOpenings(std::span(parts.openingsOfWhole).subspan(options.openingsOfWhole.size()), session);
    return 0;
}

bool consistsOfParts(const IFCAnyHandle& product) {
    return !getBodyRepresentation(product).hasValue() && !findParts(product).empty();
}

Err addGroup(const IFCAnyHandle& whole, ImportSession& session, const ProductImportOptions& options) {
    ElementId category = getCategoryIdForEntity(whole, session).category;
    if (category == OST_GenericModel) category = OST_Assemblies;
    return addAggregate(whole, session, options, category, std::make_unique<GroupElementCreator>(whole.getString("GlobalId"), category));
}

Err processIFCCurtainWall(const IFCAnyHandle& wall, ImportSession& session, ProductImportOptions& options) {
    if (getBodyRepresentation(wall).hasValue()) return kNotImported;
    if (Err err = importDecomposedParts(wall, session, options)) return err;
    options.setContentFound();    // it comes in without any, too
    return addAggregate(wall, session, options, OST_Walls, std::make_unique<CurtainWallElementCreator>(wall.getString("GlobalId")));
}
