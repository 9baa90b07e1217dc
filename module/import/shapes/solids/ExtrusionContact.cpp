// Whether two extruded solids have anything in common. The boxes around them don't tell: that of a diagonal wall is
// mostly air, and a floor may lack a corner.
#include "host/geometry/polygons/Polygon2d.h"

#include <algorithm>

#include "module/import/shapes/solids/ExtrusionData.h"

namespace {

Polygon2d seeOn(const Plane& plane, const std::vector<XYZ>& points) {
    Polygon2d seen;
    for (const XYZ& point : points) seen.push_back(plane.toUV(point));
    return seen;
}

// Both of its ends, and every side.
std::vector<Polygon2d> seeSolidOn(const Plane& plane, const IFCExtrusion& solid) {
    const std::vector<XYZ> points = solid.loops[0].tessellate();
    std::vector<XYZ> ends = points;
    for (XYZ& point : ends) point += solid.getPath();
    std::vector<Polygon2d> seen{seeOn(plane, points), seeOn(plane, ends)};
    for (std::size_t i = 0, before = points.size() - 1; i < points.size(); before = i++)
        seen.push_back(seeOn(plane, {points[before], points[i], ends[i], ends[before]}));
    return seen;
}

bool overlap(std::span<const Polygon2d> area, const Polygon2d& other) {
    if (std::ranges::any_of(area, [&](const Polygon2d& loop) { return boundariesMeet(loop, other); })) return true;
    const auto holds = [&](const Polygon2d& loop) { return locatePoint(loop, other[0]) != PointInPolygon::Outside; };
    return (holds(area[0]) && std::none_of(area.begin() + 1, area.end(), holds)) ||
           locatePoint(other, area[0][0]) != PointInPolygon::Outside;
}

}    // namespace

bool mayMeet(const IFCExtrusion& solid, const IFCExtrusion& tool) {
    const Plane plane(solid.direction, solid.loops[0].first()->getEnd(0));
    std::vector<Polygon2d> area;
    for (const CurveLoop& loop : solid.loops) area.push_back(seeOn(plane, loop.tessellate()));
    return std::ranges::any_of(seeSolidOn(plane, tool), [&](const Polygon2d& seen) { return overlap(area, seen); });
}
