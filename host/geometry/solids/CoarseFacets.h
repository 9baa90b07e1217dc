// Solids for who wants a small file.
#pragma once

#include "host/geometry/solids/Geometry.h"

// The same with far fewer triangles on its curved faces. It closes just as well. Don't change it: that makes
// them fine again.
std::unique_ptr<const Geometry> makeCoarse(const Geometry& solid);
