// Booleans of solids with flat faces. They cover nearly all cuts in a building, and are a hundred times faster than the
// solid kernel. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Solids.h"

// Replaces the first solid by the result, in which curved faces become triangles. Fails, and changes nothing, if the
// faces of the result don't close, or if there are so many that it would take more than a few seconds.
Err combineFlatSolids(Geometry& first, const Geometry& second, BooleanType type);
