// Directions that a file means to be along an axis, or at 15, 30, 45 … degrees, and misses by its last digits. Only the
// exact ones make walls that are parallel, and corners that are square, to the host.
#pragma once

#include "host/geometry/curves/XYZ.h"

// Farther off, a direction is meant as it is: at the end of a wall of 100 m this is a tenth of a millimetre.
inline constexpr double kSnapAngle = 1e-6;

// Puts a unit vector that lies in a plane of two axes exactly onto the nearest multiple of 15 degrees there, when it is
// no farther off than kSnapAngle. Coordinates smaller than that become 0 in any case.
void fixImportDirection(XYZ& unit);
