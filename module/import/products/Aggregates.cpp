// Imports products with parts, which become elements of their own. A product without a body, such as most curtain walls
// and stairs, becomes an element that holds its parts together.
#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/AggregateElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/InPlaceElementCreator.h"
#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/products/TypesInFile.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"

namespace {

// The project walk has imported the contents of buildings and storeys.
IFCHandleSet getRelationsToParts(const IFCAnyHandle& aggregate) {
    IFCHandleSet relations;
    if (!aggregate.isType(IFCEntityType::IfcSpatialStructureElement)) aggregate.getIfExist("IsDecomposedBy", relations);
    return relations;
}

std::vector<ElementCreatorId> findParts(const IFCAnyHandle& aggregate) {
    std::vector<ElementCreatorId> parts;
    for (const IFCAnyHandle& relation : getRelationsToParts(aggregate))
        for (const IFCAnyHandle& part : getRelatedObjects(relation))
            if (part.isType(IFCEntityType::IfcProduct)) parts.push_back(part.stepId());
    return parts;
}

Err addAggregate(const ObjectInFile& aggregate, ImportSession& session, const ProductImportOptions& options,
                 ElementId category, std::unique_ptr<AggregateElementCreator> creator) {
    if (Err err = processIFCPropertyDefinitions(session, aggregate, creator->getProperties())) return err;
    keepExportClass(aggregate, category, *session.getDocument(), creator->getProperties());
    keepOwnAttributes(aggregate, session, creator->getProperties(), true);
    creator->setName(aggregate.getString("Name"));
    creator->setLevelCreatorId(options.level);
    creator->setParts(findParts(aggregate));
    session.getElemCreatorSet().addCreator(aggregate.stepId(), std::move(creator));
    return 0;
}

}    // namespace

Err importDecomposedParts(const ObjectInFile& product, ImportSession& session, const ProductImportOptions& options,
                          OpeningsOfWholes* own) {
    const IFCHandleSet relations = getRelationsToParts(product);
    if (relations.empty()) return 0;    // as for nearly all products
    ProductImportOptions parts = optionsInside(options, options.container);
    // Slabs in stairs and ramps are landings, not floors.
    parts.useTypeImporter = !product.isType(IFCEntityType::IfcStair) && !product.isType(IFCEntityType::IfcRamp);
    // Panels in a unit of a curtain wall belong to that wall, too.
    parts.aggregate = options.aggregate.isType(IFCEntityType::IfcCurtainWall) ? options.aggregate : product;
    parts.openingsOfWhole = getBodyRepresentation(product).hasValue()
                                ? options.openingsOfWhole
                                : readOpeningsOfWhole(product, session, options.openingsOfWhole);
    for (const IFCAnyHandle& relation : relations)
        for (const IFCAnyHandle& part : getRelatedObjects(relation))
            if (importPart(part, session, parts) == kImportCancelled) return kImportCancelled;
    const auto openings = std::span(parts.openingsOfWhole).subspan(options.openingsOfWhole.size());
    warnOfIdleOpenings(openings, session);
    if (own) own->assign(openings.begin(), openings.end());
    return 0;
}

bool consistsOfParts(const IFCAnyHandle& product) {
    return !findParts(product).empty() && !getBodyRepresentation(product).hasValue();
}

// Returns openings that haven't become those of a part.
static std::vector<CutOpening> keepOpeningsOfWhole(const OpeningsOfWholes& openings, ImportSession& session) {
    std::vector<CutOpening> kept;
    for (const std::shared_ptr<OpeningOfWhole>& opening : openings)
        if (!session.getElemCreatorSet().hasCreator(opening->entity.stepId()))
            kept.push_back(keepOpening(opening->entity, opening->shape));
    return kept;
}

// Adds a component that shows what the aggregate has besides its parts.
static Err addFrame(const ObjectInFile& aggregate, ImportSession& session, const ProductImportOptions& options,
                    const OpeningsOfWholes& openings, GroupElementCreator& group) {
    InPlaceProduct frame{
        .name = aggregate.getString("Name"), .category = group.getCategory(), .level = options.level, .isFrame = true};
    if (Err err = processIFCProductRepresentations(aggregate, session, frame.drawings)) return err;
    frame.shape.openings = keepOpeningsOfWhole(openings, session);
    if (frame.drawings.empty() && frame.shape.openings.empty() && !aggregate.type.hasValue()) return 0;
    keepIdsAndNames(frame.shape.getOpeningEntities(), session, frame.properties);
    auto creator = std::make_unique<InPlaceElementCreator>(std::move(frame));
    creator->setTypeInFile(getTypeInFile(aggregate.type, session));
    creator->setTypeName(getTypeName(aggregate));
    group.setFrame(session.getElemCreatorSet().addCreator(newCreatorId, std::move(creator)));
    return 0;
}

Err addGroup(const ObjectInFile& aggregate, ImportSession& session, const ProductImportOptions& options,
             const OpeningsOfWholes& openings) {
    const ElementId category = aggregate.category == OST_GenericModel ? OST_Assemblies : aggregate.category;
    auto group = std::make_unique<GroupElementCreator>(session.getGlobalId(aggregate), category);
    if (Err err = addFrame(aggregate, session, options, openings, *group)) return err;
    return addAggregate(aggregate, session, options, category, std::move(group));
}

Err processIFCCurtainWall(const ObjectInFile& wall, ImportSession& session, const ProductImportOptions& options) {
    if (getBodyRepresentation(wall).hasValue()) return kNotImported;
    OpeningsOfWholes openings;
    if (Err err = importDecomposedParts(wall, session, options, &openings)) return err;
    auto creator = std::make_unique<CurtainWallElementCreator>(session.getGlobalId(wall));
    IFCImportTrfScope scope(session);
    if (!processIFCObjectPlacement(getObjectPlacement(wall), session, scope)) creator->setPlace(scope.getTrf());
    ProductShape holes{.openings = keepOpeningsOfWhole(openings, session)};
    keepIdsAndNames(holes.getOpeningEntities(), session, creator->getProperties());
    creator->setOpenings(std::move(holes));
    return addAggregate(wall, session, options, OST_Walls, std::move(creator));
}
