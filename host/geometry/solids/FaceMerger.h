// Merges adjacent coplanar faces, unless they look different, and edges that continue each other in a straight line.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Whether there would be no visible seam between two coplanar faces.
bool haveSameAppearance(const Face& a, const Face& b);

// Merges adjacent coplanar faces that look the same, and edges in a straight line. If anything is merged, all faces and
// edges get new ids.
void mergeCoplanarFaces(Geometry& geometry);
