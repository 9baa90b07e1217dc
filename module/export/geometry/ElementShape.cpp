#include "module/export/geometry/ElementShape.h"

#include "host/base/Diagnostics.h"
#include "host/geometry/solids/Solids.h"

static std::vector<std::unique_ptr<Geometry>> getPieces(const Geometry& solid) {
    if (!solid.isGeometryOpen()) return splitVolumes(solid);
    std::vector<std::unique_ptr<Geometry>> whole;
    whole.push_back(solid.copy());
    return whole;
}

static void addPieces(const Geometry& solid, const Trf& trf, ElementShape& shape) {
    for (std::unique_ptr<Geometry>& piece : getPieces(solid))
        if (trf.isIdentity(kTolerance) || piece->transform(trf) == 0) shape.solids.push_back(std::move(piece));
}

static void addMesh(GPolyMesh mesh, const Trf& trf, ElementShape& shape) {
    FacetedTopology& facets = mesh.getFacetedTopologyForWrite();
    if (facets.triangles.empty()) return;
    for (XYZ& point : facets.points) point = trf.point(point);
    if (trf.determinant() < 0)
        for (Triangle& triangle : facets.triangles) std::swap(triangle[1], triangle[2]);
    shape.meshes.push_back(std::move(mesh));
}

ElementShape getSolidsAndMeshesFromGRep(const GNode& graphics, const Exporter& exporter, const Trf& trf) {
    ElementShape shape;
    const auto add = [&](const GNode& node, const Trf& toRoot) {
        const Trf placement = Trf::concatTrf(trf, toRoot);
        switch (node.getGNodeType()) {
        case GNodeType::BRep:     return addPieces(static_cast<const Geometry&>(node), placement, shape);
        case GNodeType::Face:     return addPieces(static_cast<const Geometry&>(*node.copyNode()), placement, shape);
        case GNodeType::PolyMesh: return addMesh(static_cast<const GPolyMesh&>(node), placement, shape);
        default:                  return;
        }
    };
    forEachNode(graphics, add, exporter.filterTestData);
    return shape;
}

Err cutToRange(ElementShape& shape, double bottom, double top) {
    Err result = shape.meshes.empty() ? 0 : 1;
    for (std::unique_ptr<Geometry>& solid : std::exchange(shape.solids, {})) {
        BBox box;
        if (solid->computeBBoxes(box) || box.max.z < bottom + kVertexTolerance || box.min.z > top - kVertexTolerance) continue;
        Geometry cut(*solid);
        Err err = box.max.z > top + kVertexTolerance ? cutByPlane(cut, Plane({0, 0, 1}, {0, 0, top})) : 0;
        if (!err && box.min.z < bottom - kVertexTolerance) err = cutByPlane(cut, Plane({0, 0, -1}, {0, 0, bottom}));
        if (!err) {
            addPieces(cut, {}, shape);
        } else {
            dbgWarn("IFC: A solid couldn't be cut to its storey, and stays whole.");
            shape.solids.push_back(std::move(solid));
            result = err;
        }
    }
    return result;
}
