// Triangles over points that lie anywhere in a plane, as even as they can be: a terrain over surveyed points.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "host/geometry/curves/Surface.h"
#include "host/geometry/polygons/FacetedTopology.h"

// Appends triangles that use the numbers of the points and run counter-clockwise. Of points in one place only the first
// is used.
//
// Each boundary is a closed line over the points, by number; its pieces become edges of triangles. The area is what
// lies in an odd number of boundaries: inside an outer one, but not inside a hole. Without boundaries it is all
// between the points.
//
// Lines join two points each. No triangle reaches across them, and they enclose nothing.
//
// Fails, and appends nothing, when the points lie on one line, or boundaries or lines cross.
Err triangulatePoints(std::span<const UV> points, std::span<const std::vector<std::int32_t>> boundaries,
                      std::vector<Triangle>& triangles, std::span<const std::array<std::int32_t, 2>> lines = {});
