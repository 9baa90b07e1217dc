// Corrects directions that should be along an axis, or at 15, 30, 45 … degrees, and miss that in their last digits.
// Otherwise, the host might not recognise that lines are parallel or perpendicular.
#pragma once

#include "host/geometry/curves/XYZ.h"

// The largest angle, in radians, that counts as a rounding error. At the end of a wall of 100 m, it makes a tenth of a
// millimetre.
inline constexpr double kSnapTolerance = 1e-6;

// Turns a unit vector in the plane of two axes to the nearest multiple of 15 degrees, if that is no farther away than
// kSnapTolerance. Sets coordinates that are smaller than kSnapTolerance to 0 in any case.
void fixImportDirection(XYZ& unitVector);
