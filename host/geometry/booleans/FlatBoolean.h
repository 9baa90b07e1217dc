// Booleans of solids with flat faces, without the solid kernel: nearly all cuts of a building, and a hundred times
// faster. For host/geometry itself.
#pragma once

#include "host/geometry/solids/Solids.h"

// Curved faces are taken for their triangles, and come out as such. Fails, and changes nothing, when the faces of the
// result don't close, or when there are so many that it would take more than some seconds.
Err combineFlatSolids(Geometry& first, const Geometry& second, BooleanType type);
