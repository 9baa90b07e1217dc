// A boolean operation that keeps curved faces curved, or fails. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Solids.h"

// Distances to curved faces and edges are measured to their triangles and straight pieces. Anything farther away than
// this counts as not touching the face or edge itself.
inline constexpr double kClearance = 1.28 * TessEpsCntrl().maxDeviation;

// Replaces the first solid by the result. Changes nothing if it fails. Callers can then still replace curved faces by
// triangles, as booleanSolidsCopySecondOperand does.
Err combineExactly(Geometry& first, const Geometry& second, BooleanType type);
