// A boolean that keeps curved faces as they are, or fails. For host/geometry itself.
#pragma once

#include "host/geometry/solids/Solids.h"

// What is farther from the triangles of a curved face is clear of the face itself.
inline constexpr double kClear = 1.28 * TessEpsCntrl().chord;

// Changes nothing when it fails. booleanSolidsCopySecondOperand then still has triangles to offer.
Err combineExactly(Geometry& first, const Geometry& second, BooleanType type);
