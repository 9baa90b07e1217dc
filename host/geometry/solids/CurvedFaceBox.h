// How far spheres, rings and the like reach beyond their edges.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Adds the farthest points of a curved face. The box has its triangles already.
void addCurvedFaceToBox(const Face& face, const FacetedTopology& facets, BBox& box);
