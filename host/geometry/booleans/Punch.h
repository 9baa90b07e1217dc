// Makes holes with tools that meet no edge, such as pipes through slabs, round windows and shafts. Internal to
// host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Subtracts the tools, and returns the indices of those that need a general boolean, for example because they aren't
// prisms, cross no face of the solid, or come near each other or an edge or curved face of the solid. If the result is
// wrong, all are returned, and the solid stays unchanged.
std::vector<std::size_t> punchHoles(Geometry& solid, std::span<const Geometry* const> tools);

// Subtracts a single tool. Returns false, and changes nothing, if that needs a general boolean.
inline bool punchHole(Geometry& solid, const Geometry& tool) {
    const Geometry* const tools[] = {&tool};
    return punchHoles(solid, tools).empty();
}
