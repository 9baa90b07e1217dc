// Creates a polygon as a surface: a plane in space, with outlines in its 2D coordinates.
#include "module/common/GeometricEntities.h"
#include "module/toolkit/PublicCall.h"

namespace {

// Removes a last point that repeats the first. Callers may pass closed or open polygons.
std::vector<XYZ> withoutRepeatedEnd(const std::vector<XYZ>& polygon) {
    const bool repeated = polygon.size() > 1 && vecAlmostEqual(polygon.front(), polygon.back());
    return {polygon.begin(), polygon.end() - (repeated ? 1 : 0)};
}

// Finds the plane of the corners. Its origin is the first corner, and its x axis points to the next one. Fails if all
// corners are on one line.
Err findPlane(const std::vector<XYZ>& corners, Plane& plane) {
    const XYZ& origin = corners.front();
    XYZ x;
    for (const XYZ& corner : corners) {
        XYZ direction = corner - origin;
        if (vecUnit(direction)) continue;
        if (x == XYZ()) x = direction;
        if (almostEqual(std::abs(vecDot(x, direction)), 1)) continue;
        const XYZ normal = vecNormalized(vecCross(x, direction));
        plane = Plane(x, vecCross(normal, x), normal, origin);
        return 0;
    }
    return 1;
}

IFCAnyHandle createBoundary(IFCFileOwner& file, const Plane& plane, const std::vector<XYZ>& corners) {
    std::vector<UV> points;
    for (const XYZ& corner : corners) points.push_back(plane.toUV(corner));
    return createPolyline2D(file, points, PolylineEnds::Closed);
}

}    // namespace

IFCAnyHandle IFCFileOwner::createCurveBoundedPlane(const std::vector<XYZ>& outerPolygon,
                                                   const std::vector<std::vector<XYZ>>& innerPolygons) {
    requireTransaction(isTransactionStarted());
    const std::vector<XYZ> outline = withoutRepeatedEnd(outerPolygon);
    Plane plane;
    if (outline.size() < 3 || findPlane(outline, plane)) return {};

    return publicCall([&] {
        const IFCAnyHandle outerBoundary = createBoundary(*this, plane, outline);
        std::set<IFCAnyHandle> innerBoundaries;
        for (const std::vector<XYZ>& polygon : innerPolygons) {
            const std::vector<XYZ> hole = withoutRepeatedEnd(polygon);
            if (hole.size() >= 3) innerBoundaries.insert(createBoundary(*this, plane, hole));
        }
        const IFCAnyHandle position = createAxisFromVecs(*this, &plane.getOrigin(), &plane.getNorm(), &plane.getXVec());
        return createCurveBoundedPlane(createPlane(position), outerBoundary, innerBoundaries);
    });
}
