// Finds the extreme points of curved faces, such as the top of a dome. The search starts at the highest corner of the
// face's triangles, which may be a few millimetres below the top.
#include "host/geometry/solids/CurvedFaceBox.h"

namespace {

// The point found so far that is farthest in a given direction, which is called upwards here.
struct Summit {
    XYZ point;
    double height;          // along the direction
    double triangleSize;    // longest side at the corner where the search began
};

Summit findFarthestCorner(const Face& face, const FacetedTopology& facets, const XYZ& upwards) {
    Summit summit{{}, -std::numeric_limits<double>::infinity(), 0};
    for (const Triangle& triangle : face.getTriangles()) {
        for (int i = 0; i < 3; ++i) {
            const XYZ& corner = facets.points[triangle[i]];
            const double height = vecDot(corner, upwards);
            if (height <= summit.height) continue;
            const double triangleSize = std::max(vecDist(corner, facets.points[triangle[(i + 1) % 3]]),
                                                 vecDist(corner, facets.points[triangle[(i + 2) % 3]]));
            summit = {corner, height, triangleSize};
        }
    }
    return summit;
}

// Moves up the surface in steps along both parameters, halving them if none leads upwards. Fails if there is no top
// nearby: a cone goes on forever.
Err climb(const Surface& surface, const XYZ& upwards, Summit& summit) {
    UV params;
    if (Err err = surface.projectPntToSurf(summit.point, params)) return err;
    const SurfacePoint start = surface.evaluate(params);
    const double feetPerU = vecLength(start.du), feetPerV = vecLength(start.dv);
    // At a pole, such as the tip of a cone, the triangles have a corner, which is in the box already.
    if (!(feetPerU > kTolerance) || !(feetPerV > kTolerance)) return 1;
    constexpr double kMinStep = 1. / 4096;
    constexpr double kMinGain = 1e-7;
    const XYZ corner = summit.point;
    for (double step = 0.5; step > kMinStep;) {
        const double stepU = step * summit.triangleSize / feetPerU, stepV = step * summit.triangleSize / feetPerV;
        bool isHigher = false;
        for (const UV next : {UV{params.u + stepU, params.v}, UV{params.u - stepU, params.v},
                              UV{params.u, params.v + stepV}, UV{params.u, params.v - stepV}}) {
            const XYZ point = surface.evaluate(next).point;
            const double height = vecDot(point, upwards);
            if (!(height > summit.height + kMinGain)) continue;
            summit.point = point;
            summit.height = height;
            params = next;
            isHigher = true;
            break;
        }
        if (vecDist(summit.point, corner) > summit.triangleSize) return 1;
        if (!isHigher) step /= 2;
    }
    return 0;
}

// Whether the highest point of a surface belongs to the face. The surface may continue to rise beyond the face's edges.
bool isOverTriangles(const Face& face, const FacetedTopology& facets, const Summit& summit, const XYZ& upwards) {
    constexpr double kMaxGap = 0.15;    // between a surface and its triangles, relative to their size
    for (const Triangle& triangle : face.getTriangles()) {
        const XYZ &a = facets.points[triangle[0]], &b = facets.points[triangle[1]], &c = facets.points[triangle[2]];
        const auto twiceArea = [&](const XYZ& from, const XYZ& to) {
            return vecDot(vecCross(to - from, summit.point - from), upwards);
        };
        const double ab = twiceArea(a, b), bc = twiceArea(b, c), ca = twiceArea(c, a);
        const double sum = ab + bc + ca;
        if (!(ab * sum >= 0 && bc * sum >= 0 && ca * sum >= 0) || sum == 0) continue;
        // The triangle may belong to another part of the face, far below the surface's highest point.
        const double height = vecDot(a * bc + b * ca + c * ab, upwards) / sum;
        if (summit.height - height < kMaxGap * summit.triangleSize) return true;
    }
    return false;
}

}    // namespace

void addCurvedFaceToBox(const Face& face, const FacetedTopology& facets, BBox& box) {
    for (int axis = 0; axis < 3; ++axis) {
        for (const double sign : {-1., 1.}) {
            XYZ upwards;
            upwards[axis] = sign;
            Summit summit = findFarthestCorner(face, facets, upwards);
            // The surface rises above a triangle by less than the triangle's length.
            const double top = sign * (sign > 0 ? box.max : box.min)[axis];
            if (!(summit.height + summit.triangleSize > top)) continue;
            if (!climb(face.getSurface(), upwards, summit) && isOverTriangles(face, facets, summit, upwards))
                box.add(summit.point);
        }
    }
}
