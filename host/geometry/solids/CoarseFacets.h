// Makes coarser triangles, so that files become smaller.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Returns a copy of the solid with fewer triangles on curved faces. They are still watertight. The copy is const,
// because a change would discard these triangles.
std::unique_ptr<const Geometry> makeCoarseCopy(const Geometry& solid);
