// What walls, floors and roofs are built of, according to the file.
#pragma once

#include "IFCAnyHandle.h"
#include "module/import/creation/HostTypeCreators.h"

class ImportSession;

// 0 when the product has layers. `otherMaterial` is what it is made of as a whole, and has no value when there are several.
Err getMaterialLayerSetUsage(const IFCAnyHandle& product, IFCAnyHandle& usage, IFCAnyHandle& otherMaterial);

// What all products of its type are made of, for one that doesn't say it itself: layers come as an IfcMaterialLayerSet. No value
// when there are several materials, or none.
IFCAnyHandle getMaterialOfType(const IFCAnyHandle& product, ImportSession& session);

// Whether air flows through the layer. Nothing when the file doesn't say, or doesn't know.
std::optional<bool> isVentilated(const IFCAnyHandle& layer);

// Both fail for layers that nothing can be built of. Materials without a colour of their own look like the surface; see
// processIFCMaterial.
Err processIFCMaterialLayerSetUsage(const IFCAnyHandle& usage, ImportSession& session, HostObjAttrElementCreator& type, ElementId surface = {});
Err processIFCMaterialLayerSet(const IFCAnyHandle& layerSet, ImportSession& session, HostObjAttrElementCreator& type, ElementId surface = {});

// Of all layers, in feet; 0 when the file doesn't say.
double getTotalThickness(const IFCAnyHandle& layerSetUsage, ImportSession& session);

// The one layer of a product that is made of the material, or of the first one in a list.
Err addSingleMaterialLayer(const IFCAnyHandle& material, ImportSession& session, HostObjAttrElementCreator& type, double width, ElementId surface = {});

// Products of one kind share a type.
ElementCreatorId addOrShareType(ElementCreatorSet& set, std::unique_ptr<HostObjAttrElementCreator> type);
