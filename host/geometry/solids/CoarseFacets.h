// Makes coarser triangles, so that files become smaller.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Returns a copy of the solid with far fewer triangles on curved faces, which are still watertight. Changing the copy
// would restore the fine triangles.
std::unique_ptr<const Geometry> makeCoarse(const Geometry& solid);
