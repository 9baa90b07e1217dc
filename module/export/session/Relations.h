// Who has which type, material and room. The external exporter turns most of it into relations at the end of an export, so
// that the file has one for all objects that share something. Some entities may have been rolled back meanwhile.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCTypeInfo.h"
#include "host/base/Arr.h"
#include "host/base/ElementId.h"
#include "host/base/Set.h"

class ExportSession;
class IFCLabel;

using HandleRelations = crs::Map<IFCAnyHandle, crs::Set<IFCAnyHandle>>;

// The property sets of a type, and the objects that share them.
struct IFCTypePropertyInfo {
    crs::Set<IFCAnyHandle> propertySets, objects;
};

// A room, and what stands in it. Rooms are known before they are written, so the handle may still be empty.
struct WrittenRoom {
    IFCAnyHandle space;
    crs::Set<IFCAnyHandle> elements;
};

struct Relations {
    HandleRelations materials;                                   // material: objects
    HandleRelations materialLayers;                              // usage of a layer set: objects
    HandleRelations types;                                       // type object: objects

    // By type, and whether the type is mirrored.
    crs::Map<std::pair<ElementId, bool>, IFCTypeInfo> typeObjects;
    crs::Map<ElementId, IFCAnyHandle> layerSets;                 // by type of wall or floor: IfcMaterialLayerSet
    crs::Map<ElementId, IFCAnyHandle> materialNames;             // IfcMaterial

    // A second record for a type, or objects for a type without one, are refused with a warning.
    void addNewTypeProperties(ElementId type, const crs::Set<IFCAnyHandle>& propertySets, const crs::Set<IFCAnyHandle>& objects);
    void addTypeProperties(ElementId type, const crs::Set<IFCAnyHandle>& objects);
    crs::Map<ElementId, IFCTypePropertyInfo> typeProperties;

    crs::Map<ElementId, WrittenRoom> rooms;
    IFCAnyHandle findRoom(ElementId room) const;                 // empty for a room that wasn't written

    // Walls and floors, which others are cut out of, may be written in one piece for each level. -1 is no level.
    void addHostObject(ElementId element, ElementId level, const IFCAnyHandle& piece);
    // The piece on that level or, failing that, the first that was written; empty without any.
    IFCAnyHandle findHostObject(ElementId element, ElementId level) const;
    // In the order in which their levels came.
    const Arr<crs::Map<ElementId, IFCAnyHandle>>& getHostObjects() const { return hostObjects_; }

    void clear() { *this = {}; }

private:
    crs::Map<ElementId, std::size_t> hostLevels_;
    Arr<crs::Map<ElementId, IFCAnyHandle>> hostObjects_;
};

// --- relations that are written at once: each with a GlobalId of its own ------------------------------------------
// All need a transaction.
void relateParts(ExportSession& session, const IFCAnyHandle& whole, const crs::Set<IFCAnyHandle>& parts);
IFCAnyHandle relateProperties(ExportSession& session, const IFCAnyHandle& propertySet, const crs::Set<IFCAnyHandle>& objects);
void relateType(ExportSession& session, const IFCAnyHandle& type, const crs::Set<IFCAnyHandle>& objects);
void relateFilling(ExportSession& session, const IFCAnyHandle& opening, const IFCAnyHandle& filling);
void relateOpening(ExportSession& session, const IFCAnyHandle& element, const IFCAnyHandle& opening);

// The IfcMaterial, with the look of the host's; -1 gives the one for everything without a material.
IFCAnyHandle getOrCreateMaterialName(ExportSession& session, ElementId material);
