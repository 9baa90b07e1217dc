// Makes bounding boxes include curved faces completely. The triangles of a dome, for example, may end below its top.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Adds the extreme points of a curved face to a box that already contains its triangles.
void addCurvedFaceToBox(const Face& face, const FacetedTopology& facets, BBox& box);
