#include "module/toolkit/EntityConstructors.h"

IFCAnyHandle IFCFileOwner::createMaterial(const IFCLabel& name) {
    return create("IfcMaterial", {{"Name", name}});
}

IFCAnyHandle IFCFileOwner::createMaterialLayer(const IFCAnyHandle& material, double layerThickness) {
    return create("IfcMaterialLayer", {{"Material", material}, {"LayerThickness", layerThickness}});
}
