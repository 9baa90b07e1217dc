#include "module/import/creation/ProductRelations.h"

#include <algorithm>
#include <map>

#include "host/document/model/Groups.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/ImportMemory.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/spaces/RoomElem.h"
#include "module/common/GlobalId.h"
#include "module/import/creation/AssemblyElementCreators.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/session/ImportSession.h"

static void bindRoomsToWalls(const ElementCreatorSet& set) {
    std::vector<RoomElem*> rooms;
    set.forEachElement([&](ElementCreatorId, ElementId id) {
        if (auto* const room = set.getDocument().getElementAs<RoomElem>(id)) rooms.push_back(room);
    });
    bindOutlinesToWalls(rooms);
}

void ProductRelations::rememberRoomsInFile(const ElementCreatorSet& set) const {
    for (const auto& [product, room] : productsInRooms_) {
        const auto* const component = set.findElement<FamilyInstance>(product);
        const auto* const space = set.findElement<RoomElem>(room);
        if (component && space) rememberRoomInFile(*component, *space);
    }
}

void ProductRelations::rememberAssembliesInFile(const ElementCreatorSet& set) const {
    for (const auto& [part, assembly] : partsInAssemblies_) {
        const Element* const partElement = set.findElement(part);
        const Element* const assemblyElement = set.findElement(assembly);
        if (partElement && assemblyElement) rememberAssemblyInFile(*partElement, *assemblyElement);
    }
}

// Returns the element that the opening cuts. If the opening wasn't imported as an element of its own, returns the host
// or, for a group, the component with the group's geometry.
static ElementId findHostElement(const ElementCreatorSet& set, ElementCreatorId host, const IFCAnyHandle& opening) {
    if (opening.hasValue())
        if (const auto* const openingElement = set.findElement<OpeningBase>(opening.stepId()))
            return openingElement->getHostId();
    const auto* const group = set.getCreatorAs<GroupElementCreator>(host);
    return set.findElementId(group ? group->getOwnComponent() : host);
}

// Finds openings in the bodies of components. The openings of each host are listed only once, because there may be a
// thousand.
class BodyOpeningNumbers {
public:
    // Returns the number of the opening with the GlobalId among those of the host, or -1.
    int find(const AString& openingId, const Element* host) {
        if (openingId.empty() || !dynamic_cast<const FamilyInstance*>(host)) return -1;
        const auto [numbers, isNew] = numbersByHost_.try_emplace(host->getId());
        if (isNew)
            for (int next = 0; const AString& id : getImportedIdsOfOpenings(*host)) numbers->second.emplace(id, next++);
        const auto found = numbers->second.find(openingId);
        return found == numbers->second.end() ? -1 : found->second;
    }

private:
    std::map<ElementId, std::map<AString, int>> numbersByHost_;
};

static void attachToHost(Element* element, ElementId host, int openingNumber, const AString& openingId = {}) {
    if (const auto* const group = dynamic_cast<const Group*>(element))
        for (const ElementId member : group->getMemberIds())
            attachToHost(element->getDocument()->getElement(member), host, -1);
    auto* const component = dynamic_cast<FamilyInstance*>(element);
    if (!component || component->getHostId().isValid()) return;
    const auto* const hostComponent = component->getDocument()->getElementAs<FamilyInstance>(host);
    const std::vector<ElementId> parts = hostComponent ? hostComponent->getParts() : std::vector<ElementId>();
    if (std::ranges::count(parts, component->getId())) return;    // a part already moves with its assembly
    if (!parts.empty()) openingNumber = -1;                       // the opening is in the parts
    // This fails, for example, if the host itself is hosted by the component.
    if (component->setHostId(host, openingNumber < 0 ? HostEffect::CutsNothing : HostEffect::CutsHole)) return;
    if (openingNumber >= 0) {
        component->setKeepsDepthOfCuts(true);
        component->fillOpeningOfHost(openingNumber, openingId);
    }
    for (const ElementId part : component->getParts()) attachToHost(element->getDocument()->getElement(part), host, -1);
}

// Returns the component, or the first one in a group. If a window consists of parts, its opening moves with this one.
static const FamilyInstance* findFirstComponent(const Element* element) {
    if (const auto* const group = dynamic_cast<const Group*>(element))
        for (const ElementId member : group->getMemberIds())
            if (const FamilyInstance* const first = findFirstComponent(element->getDocument()->getElement(member)))
                return first;
    return dynamic_cast<const FamilyInstance*>(element);
}

void ProductRelations::attachToHosts(const ElementCreatorSet& set) const {
    BodyOpeningNumbers numbers;
    for (const auto& [product, host, opening] : hostedProducts_) {
        const ElementId hostElement = findHostElement(set, host, opening);
        if (!hostElement.isValid()) continue;
        Element* const element = set.findElement(product);
        const AString openingId = opening.hasValue() ? set.getSession().getGlobalId(opening) : AString();
        attachToHost(element, hostElement, numbers.find(openingId, set.getDocument().getElement(hostElement)),
                     openingId);
        auto* const openingElement = opening.hasValue() ? set.findElement<OpeningBase>(opening.stepId()) : nullptr;
        const FamilyInstance* const first = openingElement ? findFirstComponent(element) : nullptr;
        if (first && first->getHostId() == hostElement) openingElement->setFillingId(first->getId());
    }
}

void ProductRelations::apply(const ElementCreatorSet& set) const {
    bindRoomsToWalls(set);
    rememberRoomsInFile(set);
    attachToHosts(set);
    rememberAssembliesInFile(set);
}
