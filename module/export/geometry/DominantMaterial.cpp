#include "module/export/geometry/DominantMaterial.h"


ElementId getDominantMaterialId(const Geometry& solid) {
    // Among equals, the first one to get there wins.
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
    for (const GPolyMesh& mesh : shape.meshes) {
        const ElementId material = mesh.getMaterialId();
        if (!common.isValid()) common = material;
        else if (material.isValid() && material != common) return {};
    }
    for (const std::unique_ptr<Geometry>& solid : shape.solids) {
        if (solid->isEmpty()) continue;
        const ElementId material = getDominantMaterialId(*solid);
        if (!common.isValid()) common = material;
        else if (material != common) return {};
    }
    for (const RepeatedShape& repeated : shape.repeated) {
        const ElementId material = getCommonMaterialId(repeated.shape);
        if (!common.isValid()) common = material;
        else if (material != common) return {};
    }
    return common;
}
