#include "module/import/shapes/profiles/OutlineRings.h"

#include <array>
#include <deque>
#include <map>

#include "host/geometry/polygons/Polygon2d.h"

namespace {

Polygon2d toPolygon(const std::vector<XYZ>& points, const Plane& plane) {
    Polygon2d polygon;
    for (const XYZ& p : points) polygon.push_back(plane.toUV(p));
    return polygon;
}

// Whether the way turns round at the middle point, so that it runs back on itself.
bool turnsBack(const XYZ& before, const XYZ& middle, const XYZ& after) {
    const XYZ in = middle - before, out = after - middle;
    const double longer = std::max(vecLength(in), vecLength(out));
    return vecDot(in, out) < 0 && vecLength(vecCross(in, out)) <= kVertexTolerance * longer;
}

// Sides that were drawn too far and back again enclose nothing.
void dropSpikes(std::vector<XYZ>& points) {
    std::deque<XYZ> way;
    const auto isSpikeAt = [&](std::size_t i) {
        const std::size_t count = way.size();
        return count > 2 && turnsBack(way[(i + count - 1) % count], way[i % count], way[(i + 1) % count]);
    };
    const auto dropLastIfRepeated = [&] {
        if (way.size() > 1 && vecDist(way.back(), way[way.size() - 2]) <= kVertexTolerance) way.pop_back();
    };
    for (const XYZ& p : points) {
        way.push_back(p);
        while (way.size() > 2 && turnsBack(way[way.size() - 3], way[way.size() - 2], p)) {
            way.erase(way.end() - 2);
            dropLastIfRepeated();
        }
    }
    // Where the polygon closes, there may be one more on either side.
    for (bool isAnyLeft = true; isAnyLeft;) {
        isAnyLeft = false;
        if (isSpikeAt(way.size() - 1)) way.pop_back(), isAnyLeft = true;
        if (isSpikeAt(0)) way.pop_front(), isAnyLeft = true;
        if (way.size() > 2 && vecDist(way.front(), way.back()) <= kVertexTolerance) way.pop_back(), isAnyLeft = true;
    }
    points.assign(way.begin(), way.end());
}

// Some writers know no holes: their outline runs through a slit to the hole, round it and back.
// Cut apart where it comes back to a corner, the outline falls into its rings, and the slit into nothing.
std::vector<std::vector<XYZ>> splitAtRepeatedCorners(const std::vector<XYZ>& points) {
    std::vector<std::vector<XYZ>> rings;
    std::vector<XYZ> way;
    std::map<std::array<double, 3>, std::size_t> onWay;
    const auto key = [](const XYZ& p) { return std::array{p.x, p.y, p.z}; };
    for (const XYZ& p : points) {
        const auto [found, isNew] = onWay.emplace(key(p), way.size());
        if (isNew) {
            way.push_back(p);
            continue;
        }
        const auto start = way.begin() + static_cast<std::ptrdiff_t>(found->second);
        if (way.end() - start > 2) rings.emplace_back(start, way.end());
        std::for_each(start + 1, way.end(), [&](const XYZ& past) { onWay.erase(key(past)); });
        way.erase(start + 1, way.end());
    }
    if (way.size() > 2) rings.push_back(std::move(way));
    return rings;
}

}  // namespace

Err findOutlineRings(const Plane& plane, std::vector<std::vector<XYZ>>& rings) {
    if (!boundaryMeetsItself(toPolygon(rings[0], plane))) return 0;
    dropSpikes(rings[0]);
    if (rings[0].size() > 2 && !boundaryMeetsItself(toPolygon(rings[0], plane))) return 0;
    constexpr std::size_t kMostRings = 1000;    // a hostile file has more, and each costs a look at the outline
    std::vector<std::vector<XYZ>> parts = splitAtRepeatedCorners(rings[0]);
    if (parts.empty() || parts.size() > kMostRings) return 1;
    const auto isSmaller = [&](const std::vector<XYZ>& a, const std::vector<XYZ>& b) {
        return signedArea(toPolygon(a, plane)) < signedArea(toPolygon(b, plane));
    };
    std::iter_swap(parts.begin(), std::max_element(parts.begin(), parts.end(), isSmaller));
    const Polygon2d outline = toPolygon(parts[0], plane);
    for (const std::vector<XYZ>& part : parts) {
        const Polygon2d ring = toPolygon(part, plane);
        if (boundaryMeetsItself(ring)) return 1;
        // It may touch the outline where it was cut off.
        const auto isOutside = [&](const UV& corner) { return locatePoint(outline, corner) == PointInPolygon::Outside; };
        if (&part != &parts[0] && std::any_of(ring.begin(), ring.begin() + 3, isOutside)) return 1;
    }
    rings = std::move(parts);
    return 0;
}
