#include "module/export/session/Relations.h"

#include <algorithm>

#include "IFCLabel.h"
#include "host/base/Resources.h"
#include "host/document/model/ADocument.h"
#include "host/elements/components/ImportMemory.h"
#include "module/common/GlobalId.h"
#include "module/export/session/ExportSession.h"
#include "module/toolkit/EntityCache.h"
#include "module/toolkit/IFCInverseManager.h"

void Relations::clear() {
    Relations left;
    left.materials.swap(materials);
    left.materialLayers.swap(materialLayers);
    left.types.swap(types);
    left.materialNames.swap(materialNames);
    *this = std::move(left);
}

IFCAnyHandle Relations::getRoomHnd(ElementId room) const {
    const auto known = rooms.find(room);
    return known == rooms.end() ? IFCAnyHandle() : known->second.space;
}

void Relations::addHostIdToList(ElementId element, ElementId level, const IFCAnyHandle& piece) {
    auto known = std::ranges::find(hostObjects, level, [](const auto& pieces) { return pieces.first; });
    if (known == hostObjects.end()) known = hostObjects.insert(known, {level, {}});
    known->second[element] = piece;
}

IFCAnyHandle Relations::findHostObjectHandle(ElementId element, ElementId level) const {
    IFCAnyHandle first;
    for (const auto& [at, pieces] : hostObjects) {
        const auto piece = pieces.find(element);
        if (piece == pieces.end() || !piece->second.hasValue()) continue;
        if (at == level) return piece->second;
        if (!first.hasValue()) first = piece->second;
    }
    return first;
}

// --- relations that are written at once --------------------------------------------------------------------------------

// After what it belongs to, so that it is the same whatever else is written of an element: a set that was made here comes back from a file.
static AString makeIdFor(const IFCAnyHandle& owner, const AString& purpose) {
    return generateIFCGuid(owner.getString("GlobalId") + " " + purpose);
}

void relateAggregates(ExportSession& session, const IFCAnyHandle& whole, const std::set<IFCAnyHandle>& parts) {
    session.getFileOwner().createRelAggregates(makeIdFor(whole, "parts"), session.ownerHistory, {}, {}, whole, parts);
}

IFCAnyHandle createPropertySet(ExportSession& session, const AString& name, const std::set<IFCAnyHandle>& properties) {
    return session.getFileOwner().createPropertySet(generateIFCGuid(), session.ownerHistory, name, {}, properties);
}

IFCAnyHandle relateProperties(ExportSession& session, const IFCAnyHandle& propertySet, const std::set<IFCAnyHandle>& objects) {
    if (!objects.empty()) propertySet.set("GlobalId", makeIdFor(*objects.begin(), propertySet.getString("Name")));
    return session.getFileOwner().createRelDefinesByProperties(makeIdFor(propertySet, "objects"), session.ownerHistory, propertySet, objects);
}

IFCAnyHandle findSet(const IFCAnyHandle& object, IFCEntityType kind, const AString& name) {
    std::set<IFCAnyHandle> relations;
    getIFCInverseManager().getInverse(object, "IsDefinedBy", relations);
    for (const IFCAnyHandle& relation : relations) {
        const IFCAnyHandle set = relation.isType(IFCEntityType::IfcRelDefinesByProperties) ? relation.get("RelatingPropertyDefinition") : IFCAnyHandle();
        if (set.isType(kind) && set.getString("Name") == name) return set;
    }
    return {};
}

void relateFillsElement(ExportSession& session, const IFCAnyHandle& opening, const IFCAnyHandle& filling) {
    session.getFileOwner().createRelFillsElement(makeIdFor(filling, "fills"), session.ownerHistory, {}, {}, opening, filling);
}

void relateVoidsElement(ExportSession& session, const IFCAnyHandle& element, const IFCAnyHandle& opening) {
    session.getFileOwner().createRelVoidsElement(makeIdFor(opening, "voids"), session.ownerHistory, {}, {}, element, opening);
}

static AString getMaterialName(const ExportSession& session, ElementId id) {
    if (!id.isValid()) return AString::loadString(IDS_MATERIAL_SET_CUSTOM);
    const Element* const material = session.getDocument().getElement(id);
    const AString name = material ? getNameInFile(*material) : AString();
    return name == AString::loadString(IDS_NONE_IN_BRACKETS) ? AString() : name;    // what a file says nothing of is called that
}

IFCAnyHandle getOrCreateMaterialName(ExportSession& session, ElementId id) {
    IFCAnyHandle& material = session.relations.materialNames[id];
    if (!existsInModel(material)) material = session.getFileOwner().createMaterial(getMaterialName(session, id));
    session.associateMaterialAndStyle(id, material);
    return material;
}
