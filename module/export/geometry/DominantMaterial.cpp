#include "module/export/geometry/DominantMaterial.h"

ElementId getDominantMaterialId(const Geometry& solid) {
    std::map<ElementId, int> counts;
    ElementId best;
    int most = 0;
    for (const Face& face : solid.faces()) {
        const ElementId material = face.getMaterialId();
        if (!material.isValid()) continue;
        if (const int count = ++counts[material]; count > most) most = count, best = material;
    }
    return best;
}

ElementId getCommonMaterialId(const ElementShape& shape) {
    ElementId common;
    const auto isCommon = [&](ElementId material) {
        if (!common.isValid()) common = material;
        return material == common;
    };
    for (const GPolyMesh& mesh : shape.meshes)
        if (mesh.getMaterialId().isValid() && !isCommon(mesh.getMaterialId())) return {};
    for (const std::unique_ptr<Geometry>& solid : shape.solids)
        if (!solid->isEmpty() && !isCommon(getDominantMaterialId(*solid))) return {};
    for (const RepeatedShape& repeated : shape.repeated)
        if (!isCommon(getCommonMaterialId(repeated.shape))) return {};
    return common;
}
