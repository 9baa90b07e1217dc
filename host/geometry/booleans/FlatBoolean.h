// Booleans of solids with flat faces. They are about a hundred times faster than the solid kernel. Internal to
// host/geometry.
#pragma once

#include "host/geometry/solids/Solids.h"

// Replaces the first solid by the result, in which curved faces become triangles. Fails, and changes nothing, if no
// correct result is found, or if the cuts of the element have taken too long (CutBudget.h).
Err combineFlatSolids(Geometry& first, const Geometry& second, BooleanType type);
