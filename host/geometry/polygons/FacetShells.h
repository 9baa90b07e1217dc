// Shells of triangles: the outside of a solid, and the hollows in it.
//
//   const std::vector<FacetShell> shells = getFacetShells(solid.getFacets());
//   const std::vector<int> outer = findOuterShells(shells, solid.getFacets().points);
#pragma once

#include "host/geometry/polygons/FacetedTopology.h"

using FacetShell = std::vector<Triangle>;

// The triangles in groups that share no points, or that are closed and only touch.
std::vector<FacetShell> getFacetShells(const FacetedTopology& facets);

// Whether every edge has as many triangles on one side as on the other.
bool isClosed(std::span<const Triangle> triangles);

// Of closed triangles. Negative when they are seen from inside, as those around a hollow are.
double getEnclosedVolume(std::span<const Triangle> triangles, std::span<const XYZ> points);

// Which closed shells make a solid together: for each, the number of the outer one. That is its own number or, for a
// hollow, that of the smallest shell around it.
std::vector<int> findOuterShells(std::span<const FacetShell> shells, std::span<const XYZ> points);
