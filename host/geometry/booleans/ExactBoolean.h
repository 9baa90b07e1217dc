// A boolean that keeps curved faces as they are, or fails. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Solids.h"

// Anything farther than this from the triangles of a curved face can't touch the face itself.
inline constexpr double kClearance = 1.28 * TessEpsCntrl().chord;

// Replaces the first solid by the result. Changes nothing if it fails. Callers can then still replace curved
// faces by triangles, as booleanSolidsCopySecondOperand does.
Err combineExactly(Geometry& first, const Geometry& second, BooleanType type);
