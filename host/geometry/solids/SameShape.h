// Finds out that two solids are one shape in two places, as copies of a chair are.
#pragma once

#include "host/geometry/curves/Trf.h"
#include "host/geometry/solids/Geometry.h"

// Whether the second solid is the first one, moved and turned: 0, and the way there. A mirror image is another shape.
// Solids that are their own copies, such as boxes, have several ways; any of them is handed out.
Err areGeometriesEqual(const Geometry& a, const Geometry& b, Trf& aToB);
