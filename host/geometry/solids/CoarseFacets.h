// Coarser solids for small files.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Returns the same solid with far fewer triangles on curved faces, and as watertight. Don't change it: that would
// restore the fine triangles.
std::unique_ptr<const Geometry> makeCoarse(const Geometry& solid);
