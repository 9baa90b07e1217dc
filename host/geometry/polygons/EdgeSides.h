// The edges of a shell, by the numbers of their points: which faces lie on each, and which way they run along it.
// For host/geometry itself.
//
//   std::vector<EdgeSide> sides;
//   for (const Triangle& t : triangles) addSides(t, face++, sides);
//   sortByEdge(sides);
//   forEachEdge(sides, [](std::span<const EdgeSide> edge) { … });
#pragma once

#include <cstdint>
#include <span>
#include <vector>

// One side of a face.
struct EdgeSide {
    std::int32_t low, high;    // its ends
    std::int32_t face;
    std::int32_t place;    // of the corner where it starts, counted over the rings of all faces
    bool isReversed;       // the ring runs from high to low
};

void addSides(std::span<const std::int32_t> ring, std::int32_t face, std::vector<EdgeSide>& sides);

// Those on one edge follow each other then.
void sortByEdge(std::vector<EdgeSide>& sides);

// Calls for all sides on each edge at once.
template <class Use>
void forEachEdge(std::span<const EdgeSide> sides, const Use& use) {
    for (std::size_t from = 0, to = 0; from < sides.size(); from = to) {
        while (to < sides.size() && sides[to].low == sides[from].low && sides[to].high == sides[from].high) ++to;
        use(sides.subspan(from, to - from));
    }
}

// Whether as many sides run one way along an edge as the other.
bool isBalanced(std::span<const EdgeSide> edge);
bool areClosed(std::span<const EdgeSide> sides);
