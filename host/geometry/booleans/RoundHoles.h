// Cuts boxes that go straight into a cylinder: windows and niches in round walls, and slots in pipes. Internal to
// host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Returns the indices of the tools that can be cut like this. Others aren't boxes, lie in other directions, or come
// near an edge or each other.
std::vector<std::size_t> findRoundHoles(const Geometry& solid, std::span<const Geometry* const> tools);

// Subtracts the tools, and returns the indices of those that need a general boolean after all. Four hundred windows
// take a few milliseconds; the kernel needs seconds.
std::vector<std::size_t> cutRoundHoles(Geometry& solid, std::span<const Geometry* const> tools);
