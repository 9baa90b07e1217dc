// Who has which type, material and room. The external exporter turns most of it into relations at the end of an export,
// so that the file has one for all objects that share something. Some entities may have been rolled back meanwhile.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCTypeInfo.h"
#include "host/base/ElementId.h"

class ExportSession;
class IFCLabel;

using HandleRelations = std::map<IFCAnyHandle, std::set<IFCAnyHandle>>;

// The property sets of a type, and the objects that share them.
struct IFCTypePropertyInfo {
    std::set<IFCAnyHandle> propertySets, objects;
};

// A room, and what stands in it. Rooms are known before they are written, so the handle may still be empty.
struct WrittenRoom {
    IFCAnyHandle space;
    std::set<IFCAnyHandle> elements;
};

class Relations {
public:
    // Material: objects.
    const HandleRelations& getMaterialRelationMap() const { return materials_; }
    HandleRelations& getMaterialRelationMapForWrite() { return materials_; }
    // Usage of a layer set: objects.
    const HandleRelations& getMaterialLayerRelationMap() const { return materialLayers_; }
    HandleRelations& getMaterialLayerRelationMapForWrite() { return materialLayers_; }
    // Type object: objects.
    const HandleRelations& getTypeRelationMap() const { return types_; }
    HandleRelations& getTypeRelationMapForWrite() { return types_; }

    // By type, and whether the type is mirrored.
    std::map<std::pair<ElementId, bool>, IFCTypeInfo>& getTypeObjMapForWrite() { return typeObjects_; }
    // By type of wall or floor: IfcMaterialLayerSet.
    std::map<ElementId, IFCAnyHandle>& getMatIdMapForWrite() { return layerSets_; }
    std::map<ElementId, IFCAnyHandle>& getMaterialNamesForWrite() { return materialNames_; }    // IfcMaterial

    // A second record for a type, or objects for a type without one, are refused with a warning.
    void addNewTypeProperties(ElementId type, const std::set<IFCAnyHandle>& propertySets,
                              const std::set<IFCAnyHandle>& objects);
    void addTypeProperties(ElementId type, const std::set<IFCAnyHandle>& objects);
    const std::map<ElementId, IFCTypePropertyInfo>& getTypeProperties() const { return typeProperties_; }
    std::map<ElementId, IFCTypePropertyInfo>& getTypePropertiesForWrite() { return typeProperties_; }

    std::map<ElementId, WrittenRoom> rooms;
    IFCAnyHandle getRoomHnd(ElementId room) const;    // empty for a room that wasn't written

    // Walls and floors, which others are cut out of, may be written in one piece for each level. -1 is no level.
    void addHostIdToList(ElementId element, ElementId level, const IFCAnyHandle& piece);
    // The piece on that level or, failing that, the first that was written; empty without any.
    IFCAnyHandle findHostObjectHandle(ElementId element, ElementId level) const;
    // In the order in which their levels came.
    const std::vector<std::map<ElementId, IFCAnyHandle>>& getHostObjMap() const { return hostObjects_; }

    // At the end of an export. Who shares a material or a type, its exporter may relate even later.
    void clear();

private:
    HandleRelations materials_, materialLayers_, types_;
    std::map<std::pair<ElementId, bool>, IFCTypeInfo> typeObjects_;
    std::map<ElementId, IFCAnyHandle> layerSets_, materialNames_;
    std::map<ElementId, IFCTypePropertyInfo> typeProperties_;
    std::map<ElementId, std::size_t> hostLevels_;
    std::vector<std::map<ElementId, IFCAnyHandle>> hostObjects_;
    std::map<ElementId, std::size_t> firstPieces_;    // where the first of each element is
};

// --- relations that are written at once: each with a GlobalId of its own ------------------------------------------
// All need a transaction.
void relateAggregates(ExportSession& session, const IFCAnyHandle& whole, const std::set<IFCAnyHandle>& parts);
IFCAnyHandle createPropertySet(ExportSession& session, const AString& name, const std::set<IFCAnyHandle>& properties);
IFCAnyHandle relateProperties(ExportSession& session, const IFCAnyHandle& propertySet,
                              const std::set<IFCAnyHandle>& objects);
// Of properties or quantities. Empty without one.
IFCAnyHandle findSet(const IFCAnyHandle& object, IFCEntityType kind, const AString& name);
void relateFillsElement(ExportSession& session, const IFCAnyHandle& opening, const IFCAnyHandle& filling);
void relateVoidsElement(ExportSession& session, const IFCAnyHandle& element, const IFCAnyHandle& opening);

// The IfcMaterial, with the look of the host's; -1 gives the one for everything without a material.
IFCAnyHandle getOrCreateMaterialName(ExportSession& session, ElementId material);
