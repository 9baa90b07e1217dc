// Where tests draw: the axes, and the plane at height 0.
#pragma once
#include "host/geometry/curves/Surface.h"

inline constexpr XYZ kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1}, kUp = kZ;
inline const Plane kGround;
