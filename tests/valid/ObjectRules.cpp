/*
 * Checks the objects of a building and the relations between them: ids, names, units, the spatial
 * tree, openings, types and materials. checkObjects runs the checks one after another; they share
 * only the CheckedFile, to which they add faults, so their order affects nothing but the order of
 * the faults. Relations are looked up in reverse: findReferrers gives a map from an object to the
 * relation entities that name it in an attribute. The checks then judge by the number of these
 * relations and by what the first one points to.
 */
#include <algorithm>
#include <set>

#include "tests/valid/Rules.h"

namespace valid {
namespace {

using RelationsByObject = std::map<Entity, std::vector<Entity>>;

// An object that no relation names is missing from the map and counts as 0.
std::size_t count(const RelationsByObject& relations, const Entity& object) {
    const auto found = relations.find(object);
    return found == relations.end() ? 0 : found->second.size();
}

void checkIds(CheckedFile& file) {
    std::set<std::string_view> ids;
    const auto isLegal = [](std::string_view id) {
        // isalnum is undefined for negative values, and char may be signed, so bytes above 127
        // need the cast.
        const bool hasValidCharacters = std::ranges::all_of(
            id, [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '$'; });
        // 22 characters of 6 bits could hold 132 bits, but a GUID has 128, so the first character
        // carries only 2 bits and must be 0 to 3. The size is tested before id[0], so an empty id
        // is rejected without reading it.
        return id.size() == 22 && id[0] >= '0' && id[0] <= '3' && hasValidCharacters;
    };
    for (const Entity& root : file.all("IfcRoot")) {
        const std::string_view id = root.text("GlobalId");
        if (!isLegal(id)) file.report(root, "has an invalid GlobalId: " + std::string(id));
        // The first object with an id passes and each later one is reported. The set holds views,
        // not copies, so the texts must stay alive until the loop ends.
        if (!ids.insert(id).second) file.report(root, "has the GlobalId of another object: " + std::string(id));
    }
}

void checkNames(CheckedFile& file) {
    for (const char* type : {"IfcProject", "IfcPropertySet", "IfcProxy", "IfcBuildingElementProxy", "IfcTypeObject"})
        for (const Entity& entity : file.all(type))
            if (entity.text("Name").empty()) file.report(entity, "has no name");

    // An object of a user-defined kind must name that kind in ObjectType or ElementType.
    for (const Entity& entity : file.all("IfcRoot"))
        for (const char* attribute : {"PredefinedType", "ShapeType"}) {
            // Occurrences carry ObjectType and element types carry ElementType, so either one is
            // enough.
            const bool namesKind = !entity.text("ObjectType").empty() || !entity.text("ElementType").empty();
            if (entity.literal(attribute) == "USERDEFINED" && !namesKind)
                file.report(entity,
                            std::string(attribute) + " is user-defined, but ObjectType and ElementType are empty");
        }
}

void requireDifferentNames(CheckedFile& file, const Entity& owner, const std::vector<Entity>& entities,
                           const char* kind) {
    // The key pairs type and name: a property set and an element quantity may both be called
    // "Dimensions", but two property sets may not. Entities without a name are skipped. The fault
    // goes to the owner, and a name used three times gives two faults.
    std::set<std::pair<std::string_view, std::string_view>> names;
    for (const Entity& entity : entities) {
        const std::string_view name = entity.text("Name");
        if (!name.empty() && !names.emplace(entity.typeName(), name).second)
            file.report(owner, std::string("has two ") + kind + " with the name " + std::string(name));
    }
}

void checkPropertyNames(CheckedFile& file) {
    for (const Entity& set : file.all("IfcPropertySet"))
        requireDifferentNames(file, set, set.entities("HasProperties"), "properties");
    for (const Entity& set : file.all("IfcElementQuantity"))
        requireDifferentNames(file, set, set.entities("Quantities"), "quantities");
    for (const Entity& type : file.all("IfcTypeObject"))
        requireDifferentNames(file, type, type.entities("HasPropertySets"), "sets");
    // An object can get its sets through several relations, so they are gathered from all of these
    // before the names are compared. A named set that is attached twice is reported too.
    for (const auto& [object, relations] : file.findReferrers("IfcRelDefinesByProperties", "RelatedObjects")) {
        std::vector<Entity> sets;
        for (const Entity& relation : relations) sets.push_back(relation.entity("RelatingPropertyDefinition"));
        requireDifferentNames(file, object, sets, "sets");
    }
}

void checkProject(CheckedFile& file) {
    const std::vector<Entity> projects = file.all("IfcProject");
    // This fault concerns the file as a whole, so it goes straight into the list, without an
    // entity. If there is no project, the loop below has nothing to do.
    if (projects.size() != 1) file.faults.push_back(std::to_string(projects.size()) + " projects instead of one");
    for (const Entity& project : projects) {
        for (const Entity& context : project.entities("RepresentationContexts"))
            if (context.is("IfcGeometricRepresentationSubContext"))
                file.report(project, "lists a subcontext among its contexts: " + context.describe());
        std::set<std::string_view> kinds;
        // A monetary unit has no UnitType and gets a key of its own. A second LENGTHUNIT is
        // reported even if one is an SI unit and the other a conversion-based one.
        for (const Entity& unit : project.entity("UnitsInContext").entities("Units"))
            if (!kinds.insert(unit.is("IfcMonetaryUnit") ? "money" : unit.literal("UnitType")).second)
                file.report(unit, "is the second unit of its kind");
    }
}

// Each site, building, storey and space must belong to a project, and each element, except for openings and
// projections, to exactly one container or assembly. A roof, stair or ramp with parts must not have a shape of its own.
void checkSpatialTree(CheckedFile& file) {
    const RelationsByObject decompositions = file.findReferrers("IfcRelDecomposes", "RelatedObjects");
    const RelationsByObject containments = file.findReferrers("IfcRelContainedInSpatialStructure", "RelatedElements");
    for (const auto& [part, relations] : decompositions)
        if (relations.size() > 1) file.report(part, "is part of " + std::to_string(relations.size()) + " objects");

    for (const Entity& spatialElement : file.all("IfcSpatialStructureElement")) {
        // Spatial elements are tied to each other by decomposition; containment is meant for the
        // elements inside them.
        if (count(containments, spatialElement)) file.report(spatialElement, "is contained as if it were an element");
        Entity ancestor = spatialElement;
        // Climbs from part to whole by the first relation of each until it meets a project: from a
        // storey over building and site, that takes three steps. If there is no whole, ancestor
        // becomes empty, which ends the loop and is reported below. The depth limit ends the climb
        // in the same way if the decompositions form a circle.
        for (int depth = 0; ancestor && !ancestor.is("IfcProject"); ++depth) {
            const auto decomposition = decompositions.find(ancestor);
            ancestor = decomposition == decompositions.end() || depth > 100
                           ? Entity()
                           : decomposition->second[0].entity("RelatingObject");
        }
        if (!ancestor) file.report(spatialElement, "doesn't belong to a project");
    }
    for (const Entity& element : file.all("IfcElement")) {
        const std::size_t containerCount = count(containments, element);
        if (element.is("IfcFeatureElement") || element.is("IfcOpeningElement")) {
            if (containerCount) file.report(element, "is contained, though it belongs to an element");
        } else if (containerCount + count(decompositions, element) != 1) {
            // The sum must be 1: a wall in a storey has 1 + 0, a flight in a stair 0 + 1. A flight
            // that the storey lists as well has 1 + 1 and is reported, as is a loose element with
            // 0 + 0.
            file.report(element, "is in " + std::to_string(containerCount) + " containers and part of " +
                                     std::to_string(count(decompositions, element)) + " objects");
        }
    }
    for (const char* type : {"IfcRoof", "IfcStair", "IfcRamp"})
        for (const Entity& assembly : file.all(type)) {
            // The map leads from part to whole, so finding the parts of an assembly means
            // searching all of it. Testing the representation first spares assemblies without a
            // shape this search.
            const auto isItsPart = [&](const auto& partWithRelations) {
                return partWithRelations.second[0].entity("RelatingObject") == assembly;
            };
            if (assembly.get("Representation").isSet() && std::ranges::any_of(decompositions, isItsPart))
                file.report(assembly, "has parts and a shape of its own");
        }
}

// Asks nothing of the object if the parent has no placement. Otherwise PlacementRelTo must be the
// parent's own placement; one further up, such as that of the storey, is reported even if it leads
// to the same position.
void requirePlacementRelativeTo(CheckedFile& file, const Entity& object, const Entity& parent) {
    const Entity placement = parent.entity("ObjectPlacement");
    if (placement && object.entity("ObjectPlacement").entity("PlacementRelTo") != placement)
        file.report(object, "isn't placed relative to " + parent.describe());
}

void checkOpenings(CheckedFile& file) {
    const RelationsByObject hosts = file.findReferrers("IfcRelVoidsElement", "RelatedOpeningElement");
    // Goes through the openings and not through the map, because an opening that voids nothing
    // isn't in the map.
    for (const Entity& opening : file.all("IfcOpeningElement"))
        if (count(hosts, opening) != 1)
            file.report(opening, "voids " + std::to_string(count(hosts, opening)) + " elements");
    // Placements form a chain from wall to opening to door, so that moving the wall takes the
    // other two along. This loop checks the first link, the next one the second.
    for (const auto& [opening, relations] : hosts)
        requirePlacementRelativeTo(file, opening, relations[0].entity("RelatingBuildingElement"));
    for (const auto& [element, relations] : file.findReferrers("IfcRelFillsElement", "RelatedBuildingElement")) {
        if (relations.size() > 1) file.report(element, "fills " + std::to_string(relations.size()) + " openings");
        requirePlacementRelativeTo(file, element, relations[0].entity("RelatingOpeningElement"));
    }
}

void checkTypesAndMaterials(CheckedFile& file) {
    for (const auto& [object, relations] : file.findReferrers("IfcRelDefinesByType", "RelatedObjects"))
        if (relations.size() > 1) file.report(object, "has " + std::to_string(relations.size()) + " types");
    const RelationsByObject materials = file.findReferrers("IfcRelAssociatesMaterial", "RelatedObjects");
    for (const auto& [object, relations] : materials) {
        if (relations.size() > 1) file.report(object, "has " + std::to_string(relations.size()) + " materials");
        if (object.is("IfcOpeningElement")) file.report(object, "has a material");
    }
    for (const Entity& wall : file.all("IfcWallStandardCase")) {
        // Only the first material is examined, since having several is already a fault above. A
        // single IfcMaterial, or a layer set without its usage, counts as having no layers.
        const auto material = materials.find(wall);
        if (material == materials.end() ||
            !material->second[0].entity("RelatingMaterial").is("IfcMaterialLayerSetUsage"))
            file.report(wall, "has no layers");
        // Maps identifier to type, for example "Axis" to "Curve2D". If two representations share
        // an identifier, the later one wins.
        std::map<std::string_view, std::string_view> shapeTypes;
        for (const Entity& shape : wall.entity("Representation").entities("Representations"))
            shapeTypes[shape.text("RepresentationIdentifier")] = shape.text("RepresentationType");
        if (!shapeTypes.contains("Axis")) file.report(wall, "has no axis");
        // For a wall without a body, the lookup adds an empty type, so that wall is reported here
        // too.
        if (shapeTypes["Body"] != "SweptSolid" && shapeTypes["Body"] != "Clipping")
            file.report(wall, "is a standard case, but its body isn't swept");
    }
}

}    // namespace

void checkObjects(CheckedFile& file) {
    checkIds(file);
    checkNames(file);
    checkPropertyNames(file);
    checkProject(file);
    checkSpatialTree(file);
    checkOpenings(file);
    checkTypesAndMaterials(file);
}

}    // namespace valid
