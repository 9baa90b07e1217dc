// Records which entities belong together, such as objects and their types, materials and rooms. The external exporter
// turns most records into relations at the end of an export, for example one for all objects of the same type. Some
// entities may have been rolled back by then.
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

// A room and the elements in it. The handle is empty if elements were related to a room that isn't written.
struct RoomContents {
    IFCAnyHandle space;
    std::set<IFCAnyHandle> elements;
};

class Relations {
public:
    // Objects by material. External exporters may also add objects by layer set or by its usage.
    const HandleRelations& getMaterialRelationMap() const { return objectsByMaterial_; }
    HandleRelations& getMaterialRelationMapForWrite() { return objectsByMaterial_; }
    // Objects by IfcMaterialLayerSetUsage.
    const HandleRelations& getMaterialLayerRelationMap() const { return objectsByLayerSetUsage_; }
    HandleRelations& getMaterialLayerRelationMapForWrite() { return objectsByLayerSetUsage_; }
    // Objects by type object.
    const HandleRelations& getTypeRelationMap() const { return objectsByType_; }
    HandleRelations& getTypeRelationMapForWrite() { return objectsByType_; }

    // Shapes and type objects by type, separately for mirrored instances.
    std::map<std::pair<ElementId, bool>, IFCTypeInfo>& getTypeObjMapForWrite() { return typeObjects_; }
    // IfcMaterialLayerSet by host type, such as a wall type.
    std::map<ElementId, IFCAnyHandle>& getMatIdMapForWrite() { return layerSets_; }
    // IfcMaterial by the document's material.
    std::map<ElementId, IFCAnyHandle>& getIFCMaterialsForWrite() { return ifcMaterials_; }

    // These functions record the property sets of a type, and objects that share them. Adding a type twice, or objects
    // to an unknown type, only causes a warning.
    void addNewTypeProperties(ElementId type, const std::set<IFCAnyHandle>& propertySets,
                              const std::set<IFCAnyHandle>& objects);
    void addTypeProperties(ElementId type, const std::set<IFCAnyHandle>& objects);
    const std::map<ElementId, IFCTypePropertyInfo>& getTypeProperties() const { return typeProperties_; }
    std::map<ElementId, IFCTypePropertyInfo>& getTypePropertiesForWrite() { return typeProperties_; }

    std::map<ElementId, RoomContents> rooms;
    IFCAnyHandle getRoomHnd(ElementId room) const;    // empty for a room that wasn't written

    // Records the entity that was written for an element, or for its piece on one level. -1 is no level.
    void addHostIdToList(ElementId element, ElementId level, const IFCAnyHandle& piece);
    // Returns the piece on that level, otherwise one on another level, or an empty handle if there is none.
    IFCAnyHandle findHostObjectHandle(ElementId element, ElementId level) const;
    // Returns a map from elements to entities for each level, in the order in which the levels were added.
    const std::vector<std::map<ElementId, IFCAnyHandle>>& getHostObjMap() const { return hostObjects_; }

    // Forgets everything except the materials, and the objects by material, layer set and type object, because the
    // external exporter may still write their relations.
    void clear();

private:
    HandleRelations objectsByMaterial_, objectsByLayerSetUsage_, objectsByType_;
    std::map<std::pair<ElementId, bool>, IFCTypeInfo> typeObjects_;
    std::map<ElementId, IFCAnyHandle> layerSets_, ifcMaterials_;
    std::map<ElementId, IFCTypePropertyInfo> typeProperties_;
    std::map<ElementId, std::size_t> levelIndices_;    // index of each level in hostObjects_
    std::vector<std::map<ElementId, IFCAnyHandle>> hostObjects_;
    std::map<ElementId, std::size_t> firstPieceIndices_;    // index in hostObjects_ of each element's first piece
};

// --- relations that are written immediately, each with its own GlobalId -------------------------------------------
// All but findPropertyOrQuantitySet need a transaction.
void relateAggregates(ExportSession& session, const IFCAnyHandle& assembly, const std::set<IFCAnyHandle>& parts);
IFCAnyHandle createPropertySet(ExportSession& session, const AString& name, const std::set<IFCAnyHandle>& properties);
void relateProperties(ExportSession& session, const IFCAnyHandle& propertySet, const std::set<IFCAnyHandle>& objects);
// Returns the object's property set or quantities with this name, or an empty handle.
IFCAnyHandle findPropertyOrQuantitySet(const IFCAnyHandle& object, IFCEntityType kind, const AString& name);
void relateFillsElement(ExportSession& session, const IFCAnyHandle& opening, const IFCAnyHandle& filling);
void relateVoidsElement(ExportSession& session, const IFCAnyHandle& element, const IFCAnyHandle& opening);

// Returns the IfcMaterial, with its style if possible. For -1, returns one for everything without a material.
IFCAnyHandle getOrCreateMaterialName(ExportSession& session, ElementId material);
