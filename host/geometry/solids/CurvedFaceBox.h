// Measures how far faces such as spheres and tori extend beyond their edges.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Adds the extreme points of a curved face to a box that already contains its triangles.
void addCurvedFaceToBox(const Face& face, const FacetedTopology& facets, BBox& box);
