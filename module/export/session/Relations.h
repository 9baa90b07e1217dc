// Who has which type, material and room. The external exporter turns most of it into relations at the end of an export, so
// that the file has one for all objects that share something. Some entities may have been rolled back meanwhile.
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

struct Relations {
    HandleRelations materials;                                   // material: objects
    HandleRelations materialLayers;                              // usage of a layer set: objects
    HandleRelations types;                                       // type object: objects

    // By type, and whether the type is mirrored.
    std::map<std::pair<ElementId, bool>, IFCTypeInfo> typeObjects;
    std::map<ElementId, IFCAnyHandle> layerSets;                 // by type of wall or floor: IfcMaterialLayerSet
    std::map<ElementId, IFCAnyHandle> materialNames;             // IfcMaterial

    // A second record for a type, or objects for a type without one, are refused with a warning.
    void addNewTypeProperties(ElementId type, const std::set<IFCAnyHandle>& propertySets, const std::set<IFCAnyHandle>& objects);
    void addTypeProperties(ElementId type, const std::set<IFCAnyHandle>& objects);
    std::map<ElementId, IFCTypePropertyInfo> typeProperties;

    std::map<ElementId, WrittenRoom> rooms;
    IFCAnyHandle getRoomHnd(ElementId room) const;                 // empty for a room that wasn't written

    // Walls and floors, which others are cut out of, may be written in one piece for each level. -1 is no level.
    void addHostIdToList(ElementId element, ElementId level, const IFCAnyHandle& piece);
    // The piece on that level or, failing that, the first that was written; empty without any.
    IFCAnyHandle findHostObjectHandle(ElementId element, ElementId level) const;
    // In the order in which their levels came.
    const std::vector<std::map<ElementId, IFCAnyHandle>>& getHostObjMap() const { return hostObjects_; }

    // At the end of an export. Who shares a material or a type, its exporter may relate even later.
    void clear();

private:
    std::map<ElementId, std::size_t> hostLevels_;
    std::vector<std::map<ElementId, IFCAnyHandle>> hostObjects_;
    std::map<ElementId, std::size_t> firstPieces_;    // where the first of each element is
};

// --- relations that are written at once: each with a GlobalId of its own ------------------------------------------
// All need a transaction.
void relateAggregates(ExportSession& session, const IFCAnyHandle& whole, const std::set<IFCAnyHandle>& parts);
IFCAnyHandle relateProperties(ExportSession& session, const IFCAnyHandle& propertySet, const std::set<IFCAnyHandle>& objects);
void relateFillsElement(ExportSession& session, const IFCAnyHandle& opening, const IFCAnyHandle& filling);
void relateVoidsElement(ExportSession& session, const IFCAnyHandle& element, const IFCAnyHandle& opening);

// The IfcMaterial, with the look of the host's; -1 gives the one for everything without a material.
IFCAnyHandle getOrCreateMaterialName(ExportSession& session, ElementId material);
