#include "module/import/shapes/profiles/OutlineAreas.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>

#include "host/geometry/booleans/PlaneOverlay.h"
#include "host/geometry/polygons/Polygon2d.h"

namespace {

Polygon2d toPolygon(const std::vector<XYZ>& points, const Plane& plane) {
    Polygon2d polygon;
    for (const XYZ& p : points) polygon.push_back(plane.toUV(p));
    return polygon;
}

// Whether the path reverses at the middle point and runs back on itself.
bool pathDoublesBack(const XYZ& before, const XYZ& middle, const XYZ& after) {
    const XYZ in = middle - before, out = after - middle;
    const double longer = std::max(vecLength(in), vecLength(out));
    return vecDot(in, out) < 0 && vecLength(vecCross(in, out)) <= kVertexTolerance * longer;
}

// Removes spikes, where a side runs too far and back again.
void dropSpikes(std::vector<XYZ>& points) {
    std::deque<XYZ> path;
    const auto isSpikeAt = [&](std::size_t i) {
        const std::size_t count = path.size();
        return count > 2 && pathDoublesBack(path[(i + count - 1) % count], path[i % count], path[(i + 1) % count]);
    };
    const auto dropLastIfRepeated = [&] {
        if (path.size() > 1 && vecDist(path.back(), path[path.size() - 2]) <= kVertexTolerance) path.pop_back();
    };
    for (const XYZ& p : points) {
        path.push_back(p);
        while (path.size() > 2 && pathDoublesBack(path[path.size() - 3], path[path.size() - 2], p)) {
            path.erase(path.end() - 2);
            dropLastIfRepeated();
        }
    }
    // There may be more spikes where the polygon closes.
    for (bool wasAnyRemoved = true; wasAnyRemoved;) {
        wasAnyRemoved = false;
        if (isSpikeAt(path.size() - 1)) path.pop_back(), wasAnyRemoved = true;
        if (isSpikeAt(0)) path.pop_front(), wasAnyRemoved = true;
        if (path.size() > 2 && vecDist(path.front(), path.back()) <= kVertexTolerance)
            path.pop_back(), wasAnyRemoved = true;
    }
    points.assign(path.begin(), path.end());
}

// Splits the outline into rings wherever it returns to a corner. Some programs can't write holes: their outline runs
// through a slit to the hole, round it and back. Nothing is left of the slit.
std::vector<std::vector<XYZ>> splitAtRepeatedCorners(const std::vector<XYZ>& points) {
    std::vector<std::vector<XYZ>> rings;
    std::vector<XYZ> path;
    std::map<std::array<double, 3>, std::size_t> indexOnPath;
    const auto key = [](const XYZ& p) { return std::array{p.x, p.y, p.z}; };
    for (const XYZ& p : points) {
        const auto [found, isNew] = indexOnPath.emplace(key(p), path.size());
        if (isNew) {
            path.push_back(p);
            continue;
        }
        const auto start = path.begin() + static_cast<std::ptrdiff_t>(found->second);
        if (path.end() - start > 2) rings.emplace_back(start, path.end());
        std::for_each(start + 1, path.end(), [&](const XYZ& removed) { indexOnPath.erase(key(removed)); });
        path.erase(start + 1, path.end());
    }
    if (path.size() > 2) rings.push_back(std::move(path));
    return rings;
}

// Splits a ring into an outline and its holes. Fails if the parts are anything else.
Err findHolesAtSlits(const Plane& plane, const std::vector<XYZ>& ring, OutlineArea& area) {
    constexpr std::size_t kMaxRings = 1000;    // each is compared with the outline, and malicious files have millions
    std::vector<std::vector<XYZ>> parts = splitAtRepeatedCorners(ring);
    if (parts.empty() || parts.size() > kMaxRings) return 1;
    const auto isSmaller = [&](const std::vector<XYZ>& a, const std::vector<XYZ>& b) {
        return signedArea(toPolygon(a, plane)) < signedArea(toPolygon(b, plane));
    };
    std::iter_swap(parts.begin(), std::max_element(parts.begin(), parts.end(), isSmaller));
    const Polygon2d outline = toPolygon(parts[0], plane);
    for (const std::vector<XYZ>& part : parts) {
        const Polygon2d polygon = toPolygon(part, plane);
        if (boundaryMeetsItself(polygon)) return 1;
        // A hole may touch the outline where the two were split.
        const auto isOutside = [&](const UV& corner) {
            return locatePoint(outline, corner) == PointInPolygon::Outside;
        };
        if (&part != &parts[0] && std::any_of(polygon.begin(), polygon.begin() + 3, isOutside)) return 1;
    }
    area = std::move(parts);
    return 0;
}

double getPerimeter(const std::vector<XYZ>& ring) {
    double perimeter = 0;
    for (std::size_t i = 0, before = ring.size() - 1; i < ring.size(); before = i++)
        perimeter += vecDist(ring[i], ring[before]);
    return perimeter;
}

// Returns true for rings that are at most about a millimetre wide, such as tiny knots in an outline.
bool isSliver(const std::vector<XYZ>& ring, double area) {
    constexpr double kThinnest = 0.003;    // feet
    return 2 * std::abs(area) <= kThinnest * getPerimeter(ring);
}

// Appends the areas that the rings go round more often counter-clockwise than clockwise, except for slivers. Returns
// the total size or, if the areas can't be computed, HUGE_VAL.
double appendCoveredAreas(const Plane& plane, std::span<const std::vector<XYZ>> rings,
                          std::vector<OutlineArea>& areas) {
    PointPool points(kVertexTolerance);
    PlaneOverlay overlay(points);
    overlay.beginPlane(plane.getNorm());
    for (const std::vector<XYZ>& ring : rings) {
        std::vector<int> numbers;
        for (const XYZ& p : ring) numbers.push_back(points.findOrAdd(p));
        for (std::size_t i = 0, before = numbers.size() - 1; i < numbers.size(); before = i++)
            overlay.addSegment(numbers[before], numbers[i], kFirstBelow);
    }
    if (overlay.run(BooleanType::Union)) return HUGE_VAL;
    double size = 0;
    for (const std::vector<PlaneOverlay::Loop>& loops : overlay.getFaces(true)) {
        OutlineArea area;
        for (const PlaneOverlay::Loop& loop : loops) {
            std::vector<XYZ> corners;
            for (const int number : loop) corners.push_back(points[number]);
            const double loopSize = signedArea(toPolygon(corners, plane));
            size += loopSize;
            if (!isSliver(corners, loopSize)) area.push_back(std::move(corners));
            else if (&loop == &loops[0]) break;
        }
        if (!area.empty()) areas.push_back(std::move(area));
    }
    return size;
}

Err untangle(const Plane& plane, std::vector<XYZ> ring, std::vector<OutlineArea>& areas) {
    constexpr int kMaxMeetings = 1000;
    constexpr double kMaxLostPart = 0.01;    // as a fraction of the enclosed area
    if (boundaryMeetsItself(toPolygon(ring, plane), kMaxMeetings)) return 1;
    std::vector<OutlineArea> enclosed, lost;
    const double enclosedSize = appendCoveredAreas(plane, {&ring, 1}, enclosed);
    std::ranges::reverse(ring);
    if (enclosed.empty() || !(appendCoveredAreas(plane, {&ring, 1}, lost) <= kMaxLostPart * enclosedSize)) return 1;
    for (const OutlineArea& area : enclosed)
        for (const std::vector<XYZ>& corners : area)
            if (boundaryMeetsItself(toPolygon(corners, plane))) return 1;
    areas = std::move(enclosed);
    return 0;
}

}    // namespace

Err findOutlineAreas(const Plane& plane, std::vector<XYZ> ring, std::vector<OutlineArea>& areas,
                     bool& wasVisiblyChanged) {
    wasVisiblyChanged = false;
    bool isSimple = !boundaryMeetsItself(toPolygon(ring, plane));
    if (!isSimple) {
        dropSpikes(ring);
        isSimple = ring.size() > 2 && !boundaryMeetsItself(toPolygon(ring, plane));
    }
    areas.assign(1, {ring});
    if (isSimple || findHolesAtSlits(plane, ring, areas[0]) == 0) return 0;
    if (ring.size() < 3) return 1;
    if (Err err = untangle(plane, ring, areas)) return err;
    constexpr double kLeastVisible = 0.03;    // feet, about a centimetre
    const bool isOneRing = areas.size() == 1 && areas[0].size() == 1;
    wasVisiblyChanged = !isOneRing || getPerimeter(ring) - getPerimeter(areas[0][0]) > kLeastVisible;
    return 0;
}

std::vector<OutlineArea> findCoveredAreas(const Plane& plane, std::span<const std::vector<XYZ>> rings) {
    std::vector<OutlineArea> areas;
    appendCoveredAreas(plane, rings, areas);
    return areas;
}
