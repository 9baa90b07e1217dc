// Booleans of solids with curved faces. For host/shapes itself.
#pragma once

#include "host/shapes/Solids.h"

// Changes nothing when it fails.
Err combineByKernel(Geometry& first, const Geometry& second, BooleanType type);
