// Windows and niches in round walls, and slots in pipes: boxes that go straight into a cylinder. For
// host/geometry itself.
#pragma once

#include "host/geometry/solids/Geometry.h"

// The numbers of the boxes with which that will do. Others are no boxes, or lie otherwise, or come near an
// edge or each other.
std::vector<std::size_t> findRoundHoles(const Geometry& solid, std::span<const Geometry* const> tools);

// Takes them out, and returns the numbers of those that need a general boolean after all. Four hundred windows take a
// few milliseconds, where the kernel needs seconds.
std::vector<std::size_t> cutRoundHoles(Geometry& solid, std::span<const Geometry* const> tools);
