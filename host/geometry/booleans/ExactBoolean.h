// A boolean that keeps curved faces as they are, or fails. For host/geometry itself.
#pragma once

#include "host/geometry/solids/Solids.h"

// Changes nothing when it fails. booleanSolidsCopySecondOperand then still has triangles to offer.
Err combineExactly(Geometry& first, const Geometry& second, BooleanType type);
