// Imports products with parts, which become elements of their own. A product without a body, such as most curtain walls
// and stairs, becomes an element that holds its parts together.
#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/AssemblyElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/InPlaceElementCreator.h"
#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/ExportClass.h"
#include "module/import/products/ProductImporters.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/products/TypesInFile.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"

namespace {

// Returns no relations for sites, buildings, storeys and rooms, because the project walk has imported their contents.
IFCHandleSet getRelationsToParts(const IFCAnyHandle& assembly) {
    IFCHandleSet relations;
    if (!assembly.isType(IFCEntityType::IfcSpatialStructureElement)) assembly.getIfExist("IsDecomposedBy", relations);
    return relations;
}

std::vector<ElementCreatorId> findParts(const IFCAnyHandle& assembly) {
    std::vector<ElementCreatorId> parts;
    for (const IFCAnyHandle& relation : getRelationsToParts(assembly))
        for (const IFCAnyHandle& part : getRelatedObjects(relation))
            if (part.isType(IFCEntityType::IfcProduct)) parts.push_back(part.stepId());
    return parts;
}

Err addAssembly(const ObjectInFile& assembly, ImportSession& session, const ProductImportOptions& options,
                ElementId category, std::unique_ptr<AssemblyElementCreator> creator) {
    if (Err err = processIFCPropertyDefinitions(session, assembly, creator->getProperties())) return err;
    keepExportClass(assembly, category, *session.getDocument(), creator->getProperties());
    keepOwnAttributes(assembly, session, creator->getProperties(), true);
    creator->setName(assembly.getString("Name"));
    creator->setLevelCreatorId(options.level);
    creator->setParts(findParts(assembly));
    session.getElemCreatorSet().addCreator(assembly.stepId(), std::move(creator));
    return 0;
}

}    // namespace

Err importDecomposedParts(const ObjectInFile& product, ImportSession& session, const ProductImportOptions& options,
                          AssemblyOpenings* productOpenings) {
    const IFCHandleSet relations = getRelationsToParts(product);
    if (relations.empty()) return 0;    // most products have no parts
    ProductImportOptions partOptions = makeOptionsForContents(options, options.container);
    // Slabs in stairs and ramps are landings, not floors.
    partOptions.useProductImporter =
        !product.isType(IFCEntityType::IfcStair) && !product.isType(IFCEntityType::IfcRamp);
    // Panels in a unit of a curtain wall belong to that wall, too.
    partOptions.assembly = options.assembly.isType(IFCEntityType::IfcCurtainWall) ? options.assembly : product;
    partOptions.assemblyOpenings = getBodyRepresentation(product).hasValue()
                                       ? options.assemblyOpenings
                                       : readAssemblyOpenings(product, session, options.assemblyOpenings);
    for (const IFCAnyHandle& relation : relations)
        for (const IFCAnyHandle& part : getRelatedObjects(relation))
            if (importPart(part, session, partOptions) == kImportCancelled) return kImportCancelled;
    const auto openings = std::span(partOptions.assemblyOpenings).subspan(options.assemblyOpenings.size());
    warnOfOpeningsWithoutEffect(openings, session);
    if (productOpenings) productOpenings->assign(openings.begin(), openings.end());
    return 0;
}

bool consistsOfParts(const IFCAnyHandle& product) {
    return !findParts(product).empty() && !getBodyRepresentation(product).hasValue();
}

// Returns the openings to store with the assembly. Openings in its walls, floors and roofs are left out, because they
// have become elements.
static std::vector<StoredOpening> findOpeningsToKeep(const AssemblyOpenings& openings, ImportSession& session) {
    std::vector<StoredOpening> kept;
    for (const std::shared_ptr<AssemblyOpening>& opening : openings)
        if (!session.getElemCreatorSet().hasCreator(opening->entity.stepId()))
            kept.push_back(makeStoredOpening(opening->entity, opening->shape));
    return kept;
}

// Adds a component that holds the assembly's own drawings, openings and type, if it has any.
static Err addGroupGeometry(const ObjectInFile& assembly, ImportSession& session, const ProductImportOptions& options,
                            const AssemblyOpenings& openings, GroupElementCreator& group) {
    InPlaceProduct component{.category = group.getCategory(), .level = options.level, .isOwnComponentOfGroup = true};
    if (Err err = processIFCProductRepresentations(assembly, session, component.drawings)) return err;
    component.shape.openings = findOpeningsToKeep(openings, session);
    if (component.drawings.empty() && component.shape.openings.empty() && !assembly.type.hasValue()) return 0;
    keepOpeningIdsAndNames(component.shape.getOpeningEntities(), session, component.properties);
    auto creator = std::make_unique<InPlaceElementCreator>(std::move(component));
    creator->setName(assembly.getString("Name"));
    creator->setTypeInFile(getTypeInFile(assembly.type, session));
    creator->setTypeName(getTypeName(assembly));
    group.setOwnComponent(session.getElemCreatorSet().addCreator(newCreatorId, std::move(creator)));
    return 0;
}

Err addGroup(const ObjectInFile& assembly, ImportSession& session, const ProductImportOptions& options,
             const AssemblyOpenings& openings) {
    const ElementId category = assembly.category == OST_GenericModel ? OST_Assemblies : assembly.category;
    auto group = std::make_unique<GroupElementCreator>(session.getGlobalId(assembly), category);
    if (Err err = addGroupGeometry(assembly, session, options, openings, *group)) return err;
    return addAssembly(assembly, session, options, category, std::move(group));
}

Err processIFCCurtainWall(const ObjectInFile& wall, ImportSession& session, const ProductImportOptions& options) {
    if (getBodyRepresentation(wall).hasValue()) return kNotImported;
    AssemblyOpenings openings;
    if (Err err = importDecomposedParts(wall, session, options, &openings)) return err;
    auto creator = std::make_unique<CurtainWallElementCreator>(session.getGlobalId(wall));
    IFCImportTrfScope scope(session);
    if (!processIFCObjectPlacement(getObjectPlacement(wall), session, scope)) creator->setPlacement(scope.getTrf());
    ProductShape holes{.openings = findOpeningsToKeep(openings, session)};
    keepOpeningIdsAndNames(holes.getOpeningEntities(), session, creator->getProperties());
    creator->setOpenings(std::move(holes));
    return addAssembly(wall, session, options, OST_Walls, std::move(creator));
}
