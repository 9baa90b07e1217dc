#include "host/geometry/solids/Solids.h"

#include <algorithm>

#include "host/geometry/booleans/ExactBoolean.h"
#include "host/geometry/booleans/FlatAlignment.h"
#include "host/geometry/booleans/FlatBoolean.h"
#include "host/geometry/booleans/FlatSolid.h"
#include "host/geometry/booleans/Punch.h"
#include "host/geometry/booleans/Trim.h"
#include "host/geometry/kernel/KernelBoolean.h"
#include "host/geometry/solids/CutBudget.h"
#include "host/geometry/solids/GeometryBuilder.h"

namespace {

// Finds the bounding box of an operand. Fails if the operand isn't a valid solid.
Err checkOperand(const Geometry& geometry, BBox& box) {
    const std::span<const XYZ> points = geometry.points();
    if (geometry.isEmpty() || geometry.isGeometryOpen() || !std::all_of(points.begin(), points.end(), vecIsFinite))
        return kSolidBadInput;
    return geometry.computeBBoxes(box) ? kSolidBadInput : kSolidOk;
}

// Makes a block behind the plane that extends beyond the box in all other directions.
Err makeHalfSpace(const Plane& plane, const BBox& box, const FaceHist& hist, Geometry& block) {
    const double size = vecDist(box.min, box.max) + 1;
    const XYZ middle = plane.projectPntToPlane(box.getCenter());
    std::vector<XYZ> corners;
    for (const auto& [u, v] : {std::pair(-1., -1.), {1., -1.}, {1., 1.}, {-1., 1.}})
        corners.push_back(middle + plane.getXVec() * (u * size) + plane.getYVec() * (v * size));
    const CurveLoop outline = CurveLoop::polygon(corners);
    const double depth = std::abs(plane.signedDistance(box.getCenter())) + size;
    if (block.extrudeCurveLoops({&outline, 1}, -plane.getNorm(), depth)) return kSolidBadInput;
    for (Face& face : block.faces()) GeometryBuilder::setHist(face, hist);
    return kSolidOk;
}

// Returns false for curved solids more than 50,000 feet (15 km) across. No building has any, and the kernel may search
// forever in them.
bool isSafeForKernel(const Geometry& solid, const BBox& box) {
    return hasOnlyFlatFaces(solid) || vecDist(box.min, box.max) <= 50'000;
}

Err combine(Geometry& first, const Geometry& second, BooleanType type) {
    if (type == BooleanType::Difference && (punchHole(first, second) || trimEnd(first, second) == 0)) return kSolidOk;
    if (hasOnlyFlatFaces(first) && hasOnlyFlatFaces(second)) {
        if (combineFlatSolids(first, second, type) == 0) return kSolidOk;
        if (!CutBudget::spend({})) return kSolidTookTooLong;
    }
    // The kernel takes long to intersect faces that nearly coincide.
    Geometry aligned(second);
    alignToFlatFaces(first, aligned);
    const Geometry* const tool = &aligned;
    return combineByKernel(first, {&tool, 1}, type);
}

}    // namespace

Err combineExactly(Geometry& first, const Geometry& second, BooleanType type) {
    BBox boxes[2];
    if (Err err = checkOperand(first, boxes[0])) return err;
    if (Err err = checkOperand(second, boxes[1])) return err;
    if (!bboxesOverlap(boxes[0], boxes[1], kVertexTolerance)) {
        if (type == BooleanType::Union) first.addGeometry(second);
        if (type == BooleanType::Intersection) first.removeAll();
        return kSolidOk;
    }
    const Err err = isSafeForKernel(first, boxes[0]) && isSafeForKernel(second, boxes[1]) ? combine(first, second, type)
                                                                                          : kSolidTookTooLong;
    if (err != kSolidFailed) return err;
    // Faces may touch in an ambiguous way. Moving one solid by an invisible distance often resolves this.
    Geometry moved(second);
    if (moved.transform(Trf::translation(XYZ(0.7, -0.9, 1.1) * kVertexTolerance))) return kSolidFailed;
    return combine(first, moved, type);
}

Err booleanSolidsCopySecondOperand(Geometry& first, const Geometry& second, BooleanType type) {
    const Err err = combineExactly(first, second, type);
    // Triangles are worse than a curved face, but better than a wall without its opening.
    const bool shouldTryTriangles =
        err && err != kSolidBadInput && !(hasOnlyFlatFaces(first) && hasOnlyFlatFaces(second));
    return shouldTryTriangles && combineFlatSolids(first, second, type) == 0 ? Err(kSolidOk) : err;
}

Err clipByPlane(Geometry& solid, const Plane& plane, const FaceHist& hist) {
    BBox box;
    Geometry block;
    if (Err err = checkOperand(solid, box)) return err;
    if (!vecIsFinite(plane.getOrigin()) || !vecIsFinite(plane.getNorm()) || makeHalfSpace(plane, box, hist, block))
        return kSolidBadInput;
    return booleanSolidsCopySecondOperand(solid, block, BooleanType::Intersection);
}
