// Finds out whether two extruded solids may intersect. Their bounding boxes aren't enough: that of a diagonal wall is
// mostly empty, and a floor may lack a corner.
#include "host/geometry/polygons/Polygon2d.h"

#include <algorithm>

#include "module/import/shapes/solids/ExtrusionData.h"

namespace {

Polygon2d projectPoints(const Plane& plane, const std::vector<XYZ>& points) {
    Polygon2d projected;
    for (const XYZ& point : points) projected.push_back(plane.toUV(point));
    return projected;
}

std::vector<Polygon2d> projectSolid(const Plane& plane, const IFCExtrusion& solid) {
    const std::vector<XYZ> points = solid.loops[0].tessellate();
    std::vector<XYZ> ends = points;
    for (XYZ& point : ends) point += solid.getPath();
    std::vector<Polygon2d> projected{projectPoints(plane, points), projectPoints(plane, ends)};
    for (std::size_t i = 0, before = points.size() - 1; i < points.size(); before = i++)
        projected.push_back(projectPoints(plane, {points[before], points[i], ends[i], ends[before]}));
    return projected;
}

bool overlap(std::span<const Polygon2d> area, const Polygon2d& other) {
    if (std::ranges::any_of(area, [&](const Polygon2d& loop) { return boundariesMeet(loop, other); })) return true;
    const auto containsOther = [&](const Polygon2d& loop) {
        return locatePoint(loop, other[0]) != PointInPolygon::Outside;
    };
    return (containsOther(area[0]) && std::none_of(area.begin() + 1, area.end(), containsOther)) ||
           locatePoint(other, area[0][0]) != PointInPolygon::Outside;
}

}    // namespace

bool mayIntersect(const IFCExtrusion& solid, const IFCExtrusion& tool) {
    const Plane plane(solid.direction, solid.loops[0].first()->getEnd(0));
    std::vector<Polygon2d> area;
    for (const CurveLoop& loop : solid.loops) area.push_back(projectPoints(plane, loop.tessellate()));
    return std::ranges::any_of(projectSolid(plane, tool),
                               [&](const Polygon2d& projected) { return overlap(area, projected); });
}
