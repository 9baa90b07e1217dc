// Subtracts boxes from round walls and pipes, for example to make windows, niches and slots. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Returns the indices of the tools to pass to cutHolesInRoundWalls. These are boxes with edges parallel to the axis of
// the solid's cylinders, and lie apart from the solid's edges and from all other tools.
std::vector<std::size_t> findHolesInRoundWalls(const Geometry& solid, std::span<const Geometry* const> tools);

// Subtracts the tools, and returns the indices of those that need a general boolean after all.
std::vector<std::size_t> cutHolesInRoundWalls(Geometry& solid, std::span<const Geometry* const> tools);
