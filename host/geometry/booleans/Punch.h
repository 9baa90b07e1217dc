// Makes holes with tools that meet no edge, such as pipes through slabs, round windows and shafts. Internal to
// host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Subtracts the tools where possible. Returns the indices of the others, which need a general boolean, for example
// because they aren't prisms, or come near an edge, a curved face or each other. If the result is wrong, all are
// returned, and the solid stays unchanged.
std::vector<std::size_t> punchHoles(Geometry& solid, std::span<const Geometry* const> tools);

// Subtracts a single tool. Returns false, and changes nothing, if that needs a general boolean.
inline bool punchHole(Geometry& solid, const Geometry& tool) {
    const Geometry* const tools[] = {&tool};
    return punchHoles(solid, tools).empty();
}
