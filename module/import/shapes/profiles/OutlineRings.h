// Outlines that touch themselves but mean an area: drawn too far and back again, or round a hole that a slit leads to.
#pragma once

#include "host/geometry/curves/Surface.h"

// Takes one ring of points in the plane, without the repeated first one, and makes it the outline followed by its holes.
// Fails for an outline that really crosses itself.
Err findOutlineRings(const Plane& plane, std::vector<std::vector<XYZ>>& rings);
