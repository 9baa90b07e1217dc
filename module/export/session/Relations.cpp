#include "module/export/session/Relations.h"

#include <algorithm>

#include "IFCLabel.h"
#include "host/base/Diagnostics.h"
#include "host/base/Resources.h"
#include "host/document/model/ADocument.h"
#include "host/elements/components/ImportMemory.h"
#include "module/common/GlobalId.h"
#include "module/export/session/ExportSession.h"
#include "module/toolkit/EntityCache.h"
#include "module/toolkit/IFCInverseManager.h"

void Relations::clear() {
    Relations kept;
    kept.objectsByMaterial_.swap(objectsByMaterial_);
    kept.objectsByLayerSetUsage_.swap(objectsByLayerSetUsage_);
    kept.objectsByType_.swap(objectsByType_);
    kept.ifcMaterials_.swap(ifcMaterials_);
    *this = std::move(kept);
}

void Relations::addNewTypeProperties(ElementId type, const std::set<IFCAnyHandle>& propertySets,
                                     const std::set<IFCAnyHandle>& objects) {
    if (!typeProperties_.try_emplace(type, IFCTypePropertyInfo{propertySets, objects}).second)
        dbgWarn("IFC: Expected no previous properties");
}

void Relations::addTypeProperties(ElementId type, const std::set<IFCAnyHandle>& objects) {
    const auto known = typeProperties_.find(type);
    if (known == typeProperties_.end()) return dbgWarn("IFC: Expected previous properties");
    known->second.objects.insert(objects.begin(), objects.end());
}

IFCAnyHandle Relations::getRoomHnd(ElementId room) const {
    const auto known = rooms.find(room);
    return known == rooms.end() ? IFCAnyHandle() : known->second.space;
}

void Relations::addHostIdToList(ElementId element, ElementId level, const IFCAnyHandle& piece) {
    const auto [levelIndex, isNew] = levelIndices_.try_emplace(level, hostObjects_.size());
    if (isNew) hostObjects_.emplace_back();
    hostObjects_[levelIndex->second][element] = piece;
    std::size_t& firstPieceIndex = firstPieceIndices_.try_emplace(element, levelIndex->second).first->second;
    firstPieceIndex = std::min(firstPieceIndex, levelIndex->second);
}

IFCAnyHandle Relations::findHostObjectHandle(ElementId element, ElementId level) const {
    const auto firstPieceIndex = firstPieceIndices_.find(element);
    if (firstPieceIndex == firstPieceIndices_.end()) return {};
    const auto levelIndex = levelIndices_.find(level);
    const std::map<ElementId, IFCAnyHandle>& onLevel =
        hostObjects_[levelIndex == levelIndices_.end() ? firstPieceIndex->second : levelIndex->second];
    const auto piece = onLevel.find(element);
    return piece != onLevel.end() && piece->second.hasValue() ? piece->second
                                                              : hostObjects_[firstPieceIndex->second].at(element);
}

// --- relations that are written immediately --------------------------------------------------------------------------

// Derives the GlobalId of a relation or property set from that of its owner, so that it doesn't depend on what else is
// written for an element, and survives a round trip.
static AString makeIdFor(const IFCAnyHandle& owner, const AString& purpose) {
    return generateIFCGuid(owner.getString("GlobalId") + " " + purpose);
}

void relateAggregates(ExportSession& session, const IFCAnyHandle& assembly, const std::set<IFCAnyHandle>& parts) {
    session.getFileOwner().createRelAggregates(makeIdFor(assembly, "parts"), session.getOwnerHistoryHnd(), {}, {},
                                               assembly, parts);
}

IFCAnyHandle createPropertySet(ExportSession& session, const AString& name, const std::set<IFCAnyHandle>& properties) {
    return session.getFileOwner().createPropertySet(generateIdOfSet(name), session.getOwnerHistoryHnd(), name, {},
                                                    properties);
}

void relateProperties(ExportSession& session, const IFCAnyHandle& propertySet, const std::set<IFCAnyHandle>& objects) {
    if (!objects.empty()) propertySet.set("GlobalId", makeIdFor(*objects.begin(), propertySet.getString("Name")));
    session.getFileOwner().createRelDefinesByProperties(makeIdFor(propertySet, "objects"), session.getOwnerHistoryHnd(),
                                                        propertySet, objects);
}

IFCAnyHandle findPropertyOrQuantitySet(const IFCAnyHandle& object, IFCEntityType kind, const AString& name) {
    std::set<IFCAnyHandle> relations;
    getIFCInverseManager().getInverse(object, "IsDefinedBy", relations);
    for (const IFCAnyHandle& relation : relations) {
        const IFCAnyHandle set = relation.isType(IFCEntityType::IfcRelDefinesByProperties)
                                     ? relation.get("RelatingPropertyDefinition")
                                     : IFCAnyHandle();
        if (set.isType(kind) && set.getString("Name") == name) return set;
    }
    return {};
}

void relateFillsElement(ExportSession& session, const IFCAnyHandle& opening, const IFCAnyHandle& filling) {
    session.getFileOwner().createRelFillsElement(makeIdFor(filling, "fills"), session.getOwnerHistoryHnd(), {}, {},
                                                 opening, filling);
}

void relateVoidsElement(ExportSession& session, const IFCAnyHandle& element, const IFCAnyHandle& opening) {
    session.getFileOwner().createRelVoidsElement(makeIdFor(opening, "voids"), session.getOwnerHistoryHnd(), {}, {},
                                                 element, opening);
}

static AString getMaterialName(const ExportSession& session, ElementId id) {
    if (!id.isValid()) return AString::loadString(IDS_MATERIAL_SET_CUSTOM);
    const Element* const material = session.getDocument().getElement(id);
    const AString name = material ? getNameInFile(*material) : AString();
    // An import names some unnamed materials "(none)".
    return name == AString::loadString(IDS_NONE_IN_BRACKETS) ? AString() : name;
}

IFCAnyHandle getOrCreateMaterialName(ExportSession& session, ElementId id) {
    IFCAnyHandle& material = session.relations.getIFCMaterialsForWrite()[id];
    if (!existsInModel(material)) material = session.getFileOwner().createMaterial(getMaterialName(session, id));
    session.associateMaterialAndStyle(id, material);
    return material;
}
