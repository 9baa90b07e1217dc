#include "app/exporter/Assemblies.h"

#include "app/exporter/DoorsAndWindows.h"
#include "app/exporter/ElementClass.h"
#include "app/exporter/ElementWriter.h"
#include "app/exporter/ProductScope.h"
#include "app/exporter/ProjectWriter.h"
#include "host/document/model/Groups.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/ImportMemory.h"

std::vector<ElementId> findParts(const Element& element) {
    const ADocument& document = *element.getDocument();
    std::vector<ElementId> parts;
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const Family* const family = getShownFamily(instance);
    if (!family || !family->isInPlace() || instance->getComputedSymbol()->getOwnerInstanceId() != element.getId())
        return parts;    // copies of an in-place component have geometry, but no parts
    std::set<ElementId> excludedIds(family->getDummyRefIds().begin(), family->getDummyRefIds().end());
    for (const ElementId id : family->getContents())
        if (const auto* const group = document.getElementAs<Group>(id)) excludedIds.merge(group->getMemberIds());
    for (const ElementId id : family->getContents()) {
        const Element* const part = document.getElement(id);
        if (part && !excludedIds.contains(id) && (shouldHaveGeometry(*part) || dynamic_cast<const Group*>(part)))
            parts.push_back(id);
    }
    return parts;
}

bool writeParts(Output& output, const std::vector<ElementId>& parts) {
    bool isComplete = true;
    for (const ElementId id : parts) {
        const Element* const part = output.document.getElement(id);
        if (const auto* const group = dynamic_cast<const Group*>(part)) {
            const std::set<ElementId> members = group->getMemberIds();
            isComplete &= writeParts(output, output.pendingAssemblies[id] = {members.begin(), members.end()});
        } else if (part) {
            isComplete &= writeElement(output, *part);
        }
    }
    return isComplete;
}

// Returns an invalid id if the parts aren't all in one room.
static ElementId findCommonRoom(const Output& output, const std::set<IFCAnyHandle>& parts) {
    std::set<ElementId> rooms;
    for (const IFCAnyHandle& part : parts) {
        const auto room = output.roomOf.find(part);
        rooms.insert(room == output.roomOf.end() ? ElementId() : room->second);
    }
    return rooms.size() == 1 ? *rooms.begin() : ElementId();
}

// Writes a group of rooms as a zone instead of an assembly, because rooms are parts of their storey. The group may also
// contain zones.
static void writeZone(Output& output, const Element& group, const std::set<IFCAnyHandle>& rooms) {
    IFCFileOwner& file = output.session.getFileOwner();
    const IFCAnyHandle history = output.session.getOwnerHistoryHndForAPI();
    const ProductAttributes attributes = getAttributes(group);
    const IFCAnyHandle zone =
        file.createZone(attributes.globalId, history, attributes.name, attributes.description, attributes.objectType);
    const bool areProducts =
        std::ranges::none_of(rooms, [](const IFCAnyHandle& room) { return room.isType(IFCEntityType::IfcZone); });
    file.createRelAssignsToGroup(ExporterIFCUtils::createGUID(zone, "rooms"), history, {}, {}, rooms,
                                 areProducts ? IFCObjectType::Product : IFCObjectType::NotDefined, zone);
    output.parameterSets.add({&group}, zone);
    output.products[group.getId()] = zone;
}

// Writes an assembly, after those of its parts that are assemblies themselves.
static void writeAssembly(Output& output, ElementId assemblyId) {
    const auto parts = output.pendingAssemblies.extract(assemblyId);
    if (!parts) return;
    std::set<IFCAnyHandle> members, rooms;
    const Element& assembly = *output.document.getElement(assemblyId);
    for (const ElementId id : parts.mapped()) {
        writeAssembly(output, id);
        const auto member = output.products.find(id);
        // A part belongs to a single assembly.
        if (member == output.products.end() || output.assemblyOf.contains(member->second)) continue;
        const bool isRoom =
            member->second.isType(IFCEntityType::IfcSpace) || member->second.isType(IFCEntityType::IfcZone);
        (isRoom ? rooms : members).insert(member->second);
    }
    if (members.empty() && !rooms.empty()) writeZone(output, assembly, rooms);
    if (members.empty()) return;
    ProductScope scope(output.session, assembly);
    ProductAttributes attributes = getAttributes(assembly);
    attributes.placement = scope.setter->getPlacement();
    const ElementClass kind = findElementClass(assembly, output.session);
    const IFCAnyHandle product = createProduct(output.session, kind, attributes);
    const ElementId room = findCommonRoom(output, members);
    scope.wrapper->addElementForAPI(product, scope.setter->getLevelInfo(), nullptr, !room.isValid());
    if (room.isValid()) {
        output.roomOf[product] = room;
        placeRelativeToWhole(output.session.getFileOwner(), output.session.findSpatialElementHandle(room), product);
    }
    relateParts(output.session, product, members);
    if (hasMaterialsAsInFile(assembly))
        output.materials.addFromFile(assembly, product);    // otherwise, only the parts have materials
    // If a group has drawings or openings besides its parts, they are in a component that the group hosts.
    const auto component = output.groupComponents.find(assemblyId);
    if (component != output.groupComponents.end()) addDrawings(output.session, *component->second, product);
    ExporterIFCUtils::addOpeningsToElement(output.session, product,
                                           component == output.groupComponents.end() ? &assembly : component->second,
                                           *scope.setter, *scope.wrapper);
    ExporterIFCUtils::putIntoOpening(output.session, &assembly, product);
    if (product.isType(IFCEntityType::IfcDoor) || product.isType(IFCEntityType::IfcWindow))
        writeSizes(output.session, product, assembly);
    for (const IFCAnyHandle& member : members) output.assemblyOf[member] = assemblyId;
    output.elementProperties.write(assembly, product, *scope.wrapper);
    scope.transaction.commit();
    output.products[assembly.getId()] = product;
    output.writeTypeAndProperties(assembly, kind, product);
}

static void relatePartsOfAssembliesWithBodies(Output& output) {
    std::map<ElementId, std::set<IFCAnyHandle>> partsOf;
    for (const auto& [id, product] : output.products)
        if (const ElementId assembly = getAssemblyInFile(*output.document.getElement(id));
            output.products.contains(assembly))
            partsOf[assembly].insert(product);
    for (const auto& [assembly, parts] : partsOf) {
        relateParts(output.session, output.products[assembly], parts);
        for (const IFCAnyHandle& part : parts) output.assemblyOf.try_emplace(part, assembly);
    }
}

void writeAssemblies(Output& output) {
    for (const FamilyInstance* instance : output.document.getElements<FamilyInstance>())
        if (output.document.getElementAs<Group>(instance->getHostId()))
            output.groupComponents[instance->getHostId()] = instance;
    for (const Group* group : output.document.getElements<Group>()) {
        if (output.spatialGroups.contains(group->getId())) continue;
        const std::set<ElementId> members = group->getMemberIds();
        output.pendingAssemblies[group->getId()].assign(members.begin(), members.end());
    }
    while (!output.pendingAssemblies.empty()) writeAssembly(output, output.pendingAssemblies.begin()->first);
    relatePartsOfAssembliesWithBodies(output);
}
