// Triangulates points in a plane as evenly as possible (Delaunay), for example a surveyed terrain.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "host/geometry/curves/Surface.h"
#include "host/geometry/polygons/FacetedTopology.h"

// Appends counter-clockwise triangles, as indices of the points. Of coincident points only the first is used.
//
// Each boundary is a closed polygon over the points, whose sides become edges of triangles. The triangles cover
// whatever lies inside an odd number of boundaries: the inside of an outer one, but not of a hole. Without boundaries,
// they cover the convex hull.
//
// Each of the `lines` joins two points and becomes an edge, but encloses nothing.
//
// Fails, and appends nothing, if the points are collinear, if boundaries or lines cross, or if the boundaries enclose
// nothing.
Err triangulatePoints(std::span<const UV> points, std::span<const std::vector<std::int32_t>> boundaries,
                      std::vector<Triangle>& triangles, std::span<const std::array<std::int32_t, 2>> lines = {});
