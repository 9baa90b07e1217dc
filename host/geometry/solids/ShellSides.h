// The faces of a polygon shell, how they meet, and which way round they are. For PolygonShell itself.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "host/geometry/polygons/PointPool.h"
#include "host/geometry/solids/Geometry.h"

struct ShellFace {
    using Ring = std::vector<std::int32_t>;    // numbers of points

    XYZ normal;                  // the outline runs counter-clockwise about it, the holes clockwise
    std::vector<Ring> rings;
    ElementId material;
};

// One side of a face on an edge between two points, which are in ascending order.
struct ShellSide {
    std::int32_t low, high;
    std::int32_t face, ring, place;
    bool isReversed;    // the ring runs from high to low

    bool isOn(const ShellSide& other) const { return low == other.low && high == other.high; }
};

// Those on one edge follow each other.
std::vector<ShellSide> listSides(std::span<const ShellFace> faces);

// Calls for all sides of each edge at once.
template <class Use>
void forEachEdge(std::span<const ShellSide> sides, const Use& use) {
    for (std::size_t from = 0, to = 0; from < sides.size(); from = to) {
        while (to < sides.size() && sides[to].isOn(sides[from])) ++to;
        use(sides.subspan(from, to - from));
    }
}

// Which faces must be turned so that neighbours look to the same side, closed pieces outwards and their hollows inwards. An
// open piece looks where most of its faces did.
std::vector<bool> findTurnedFaces(std::span<const ShellFace> faces, std::span<const ShellSide> sides, const PointPool& points);

using SidePairs = std::vector<std::pair<std::size_t, std::size_t>>;

// Pairs the sides on an edge that two neighbours of one solid have, by their places in it. Solids may share an edge, or a whole
// side: neighbours are those with the least material between them. A side may be left over.
void pairSides(std::span<const ShellSide> edge, std::span<const ShellFace> faces, const PointPool& points, SidePairs& found);
