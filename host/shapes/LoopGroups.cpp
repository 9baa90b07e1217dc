/*
 * Sorts plane loops into groups, each with its outer boundary first and its holes after it. Loops
 * are flattened to polygons, and the number of others around a loop decides: even makes it a
 * boundary, odd a hole.
 */
#include <algorithm>

#include "host/shapes/CurveLoop.h"
#include "host/shapes/Polygon2d.h"

std::vector<std::vector<CurveLoop>> groupCurveLoops(std::vector<CurveLoop> loops, const XYZ& direction) {
    XYZ normal = direction;
    vecUnit(normal);
    const Plane plane(normal, {});
    std::vector<Polygon2d> flat(loops.size());
    std::vector<double> area;
    for (std::size_t i = 0; i < loops.size(); ++i) {
        for (const XYZ& p : loops[i].tessellate()) flat[i].push_back(plane.toUV(p));
        area.push_back(std::abs(signedArea(flat[i])));
    }
    // Loops that touch share a boundary point, so one point of a loop doesn't always tell where the loop is.
    const auto contains = [&](std::size_t outer, std::size_t inner) {
        if (outer == inner || !(area[outer] > area[inner])) return false;
        for (const UV p : flat[inner])
            if (const PointInPolygon where = locatePoint(flat[outer], p); where != PointInPolygon::OnBoundary) return where == PointInPolygon::Inside;
        return true;
    };

    std::vector<std::vector<CurveLoop>> groups;
    std::vector<int> groupOf(loops.size(), -1), around(loops.size(), -1);
    for (std::size_t i = 0; i < loops.size(); ++i) {
        int depth = 0;
        for (std::size_t j = 0; j < loops.size(); ++j) {
            if (!contains(j, i)) continue;
            ++depth;
            // The smallest loop around a hole is its direct parent. With nested areas 100, 50 and
            // 10 the depths are 0, 1 and 2, so 50 is a hole in 100, and 10 opens a group of its
            // own.
            if (around[i] < 0 || area[j] < area[around[i]]) around[i] = static_cast<int>(j);
        }
        if (depth % 2 == 0) {
            groupOf[i] = static_cast<int>(groups.size());
            groups.emplace_back().push_back(std::move(loops[i]));
        }
    }
    // Needs a second pass, since a hole may come before its boundary in the input.
    for (std::size_t i = 0; i < loops.size(); ++i)
        if (groupOf[i] < 0) groups[groupOf[around[i]]].push_back(std::move(loops[i]));
    return groups;
}
