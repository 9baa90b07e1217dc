#include "host/geometry/polygons/FacetShells.h"

#include <algorithm>
#include <iterator>
#include <numeric>

#include "host/geometry/polygons/EdgeSides.h"
#include "host/geometry/polygons/DisjointSets.h"

namespace {

std::vector<EdgeSide> listSides(std::span<const Triangle> triangles) {
    std::vector<EdgeSide> sides;
    sides.reserve(3 * triangles.size());
    for (std::size_t t = 0; t < triangles.size(); ++t) addSides(triangles[t], static_cast<std::int32_t>(t), sides);
    sortByEdge(sides);
    return sides;
}

template <class GetGroup>
std::vector<FacetShell> splitByGroup(std::span<const Triangle> triangles, std::size_t numGroups,
                                     const GetGroup& getGroup) {
    std::vector<FacetShell> shells;
    std::vector<std::int32_t> shellNumbers(numGroups, -1);
    for (std::size_t t = 0; t < triangles.size(); ++t) {
        std::int32_t& number = shellNumbers[getGroup(t)];
        if (number < 0) number = static_cast<std::int32_t>(shells.size()), shells.emplace_back();
        shells[number].push_back(triangles[t]);
    }
    return shells;
}

// Separates shells that touch at a corner or along an edge. Returns an empty list if one of them isn't closed.
std::vector<FacetShell> splitWhereShellsTouch(std::span<const Triangle> triangles) {
    DisjointSets groups(triangles.size());
    forEachEdge(listSides(triangles), [&](std::span<const EdgeSide> edge) {
        if (edge.size() == 2) groups.join(edge[0].face, edge[1].face);
    });
    std::vector<FacetShell> shells = splitByGroup(
        triangles, triangles.size(), [&](std::size_t t) { return groups.find(static_cast<std::int32_t>(t)); });
    return std::ranges::all_of(shells, [](const FacetShell& shell) { return isClosed(shell); })
               ? shells
               : std::vector<FacetShell>();
}

}    // namespace

std::vector<FacetShell> getFacetShells(const FacetedTopology& facets) {
    DisjointSets groups(facets.points.size());
    for (const Triangle& t : facets.triangles) groups.join(t[1], t[0]), groups.join(t[2], t[0]);
    std::vector<FacetShell> shells;
    for (FacetShell& touching : splitByGroup(facets.triangles, facets.points.size(),
                                             [&](std::size_t t) { return groups.find(facets.triangles[t][0]); })) {
        std::vector<FacetShell> separateShells = splitWhereShellsTouch(touching);
        if (separateShells.size() > 1) std::ranges::move(separateShells, std::back_inserter(shells));
        else shells.push_back(std::move(touching));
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
        // Tests the middle of a triangle, because its corners may lie on the surrounding shell.
        const Triangle& triangle = shells[h][0];
        const XYZ center = (points[triangle[0]] + points[triangle[1]] + points[triangle[2]]) / 3;
        double smallestVolume = HUGE_VAL;
        for (std::size_t s = 0; s < shells.size(); ++s) {
            if (volumes[s] <= 0 || volumes[s] >= smallestVolume || !isInside(center, shells[s], points)) continue;
            smallestVolume = volumes[s];
            outer[h] = static_cast<int>(s);
        }
    }
    return outer;
}

bool isClosed(std::span<const Triangle> triangles) { return areAllEdgesBalanced(listSides(triangles)); }

double getEnclosedVolume(std::span<const Triangle> triangles, std::span<const XYZ> points) {
    if (triangles.empty()) return 0;
    const XYZ origin = points[triangles[0][0]];
    double sum = 0;
    for (const Triangle& t : triangles)
        sum += vecDot(points[t[0]] - origin, vecCross(points[t[1]] - origin, points[t[2]] - origin));
    return sum / 6;
}
