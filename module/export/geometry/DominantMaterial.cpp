#include "module/export/geometry/DominantMaterial.h"

ElementId getDominantMaterialId(const Geometry& solid) {
    std::map<ElementId, int> counts;
    ElementId mostFrequent;
    int highestCount = 0;
    for (const Face& face : solid.faces()) {
        const ElementId material = face.getMaterialId();
        if (!material.isValid()) continue;
        if (const int count = ++counts[material]; count > highestCount) highestCount = count, mostFrequent = material;
    }
    return mostFrequent;
}

ElementId getCommonMaterialId(const ElementShape& shape) {
    ElementId common;
    const auto setOrCompareCommon = [&](ElementId material) {
        if (!common.isValid()) common = material;
        return material == common;
    };
    for (const GPolyMesh& mesh : shape.meshes)
        if (mesh.getMaterialId().isValid() && !setOrCompareCommon(mesh.getMaterialId())) return {};
    for (const std::unique_ptr<Geometry>& solid : shape.solids)
        if (!solid->isEmpty() && !setOrCompareCommon(getDominantMaterialId(*solid))) return {};
    for (const RepeatedShape& repeated : shape.repeated)
        if (!setOrCompareCommon(getCommonMaterialId(repeated.shape))) return {};
    return common;
}
