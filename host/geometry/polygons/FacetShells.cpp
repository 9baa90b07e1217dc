#include "host/geometry/polygons/FacetShells.h"

#include <algorithm>
#include <numeric>

std::vector<FacetShell> getShells(const FacetedTopology& facets) {
    std::vector<std::int32_t> leader(facets.points.size());
    std::iota(leader.begin(), leader.end(), 0);
    const auto find = [&](std::int32_t point) {
        while (leader[point] != point) point = leader[point] = leader[leader[point]];
        return point;
    };
    for (const Triangle& t : facets.triangles) leader[find(t[1])] = leader[find(t[2])] = find(t[0]);

    std::vector<FacetShell> shells;
    std::vector<std::int32_t> numbers(facets.points.size(), -1);
    for (const Triangle& t : facets.triangles) {
        std::int32_t& number = numbers[find(t[0])];
        if (number < 0) number = static_cast<std::int32_t>(shells.size()), shells.emplace_back();
        shells[number].push_back(t);
    }
    return shells;
}

std::vector<int> findOuterShells(std::span<const FacetShell> shells, std::span<const XYZ> points) {
    std::vector<int> outer(shells.size());
    std::iota(outer.begin(), outer.end(), 0);
    if (shells.size() < 2) return outer;
    std::vector<double> volumes;
    for (const FacetShell& shell : shells) volumes.push_back(getEnclosedVolume(shell, points));
    for (std::size_t h = 0; h < shells.size(); ++h) {
        if (volumes[h] >= 0) continue;
        double smallest = HUGE_VAL;
        for (std::size_t s = 0; s < shells.size(); ++s) {
            if (volumes[s] <= 0 || volumes[s] >= smallest || !isInside(points[shells[h][0][0]], shells[s], points)) continue;
            smallest = volumes[s];
            outer[h] = static_cast<int>(s);
        }
    }
    return outer;
}

bool isClosed(std::span<const Triangle> triangles) {
    // Each edge from its lower point, and which way a triangle runs along it.
    struct Side {
        std::int32_t low, high;
        int way;
    };
    std::vector<Side> sides;
    sides.reserve(3 * triangles.size());
    for (const Triangle& t : triangles)
        for (int i = 0; i < 3; ++i) {
            const std::int32_t a = t[i], b = t[(i + 1) % 3];
            sides.push_back({std::min(a, b), std::max(a, b), a < b ? 1 : a > b ? -1 : 0});
        }
    std::ranges::sort(sides, {}, [](const Side& side) { return std::pair(side.low, side.high); });
    int balance = 0;
    for (std::size_t i = 0; i < sides.size(); ++i) {
        balance += sides[i].way;
        const bool isLast = i + 1 == sides.size() || sides[i + 1].low != sides[i].low || sides[i + 1].high != sides[i].high;
        if (isLast && balance != 0) return false;
    }
    return true;
}

double getEnclosedVolume(std::span<const Triangle> triangles, std::span<const XYZ> points) {
    if (triangles.empty()) return 0;
    const XYZ from = points[triangles[0][0]];
    double sum = 0;
    for (const Triangle& t : triangles) sum += vecDot(points[t[0]] - from, vecCross(points[t[1]] - from, points[t[2]] - from));
    return sum / 6;
}
