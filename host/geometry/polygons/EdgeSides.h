// Finds out which faces share each edge of a shell, and in which direction they run along it.
//
//   std::vector<EdgeSide> sides;
//   for (const Triangle& t : triangles) addSides(t, face++, sides);
//   sortByEdge(sides);
//   forEachEdge(sides, [](std::span<const EdgeSide> edge) { … });
#pragma once

#include <cstdint>
#include <span>
#include <vector>

// A side of a polygonal face. Faces with a common edge have a side each on that edge.
struct EdgeSide {
    std::int32_t low, high;    // the point numbers of its ends, the lower one first
    std::int32_t face;
    std::int32_t corner;    // index of its first corner, counted over the rings of all faces
    bool isReversed;        // the ring runs from high to low
};

// Appends the sides of a ring of corners.
void addSides(std::span<const std::int32_t> ring, std::int32_t face, std::vector<EdgeSide>& sides);

// Makes the sides on each edge consecutive.
void sortByEdge(std::vector<EdgeSide>& sides);

// Calls `action` once for each edge, with all its sides. They must have been sorted by edge.
template <class Action>
void forEachEdge(std::span<const EdgeSide> sides, const Action& action) {
    for (std::size_t from = 0, to = 0; from < sides.size(); from = to) {
        while (to < sides.size() && sides[to].low == sides[from].low && sides[to].high == sides[from].high) ++to;
        action(sides.subspan(from, to - from));
    }
}

// Whether as many sides run along the edge in one direction as in the other. Always true for an edge without length.
bool isBalanced(std::span<const EdgeSide> edge);
// Whether all edges are balanced, as in a closed shell. The sides must have been sorted by edge.
bool areAllEdgesBalanced(std::span<const EdgeSide> sides);
