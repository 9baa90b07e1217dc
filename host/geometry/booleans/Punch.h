// Holes through solids where the tool meets no edge: pipes through slabs, round windows, shafts. For
// host/geometry itself.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Takes the tools out of the solid, and returns the numbers of those that take a general boolean: they are no
// prisms, or come near an edge or a curved face of the solid, or near each other. Ten thousand holes take ten times
// as long as a thousand.
std::vector<std::size_t> punchHoles(Geometry& solid, std::span<const Geometry* const> tools);

inline bool punchHole(Geometry& solid, const Geometry& tool) {
    const Geometry* const tools[] = {&tool};
    return punchHoles(solid, tools).empty();
}
