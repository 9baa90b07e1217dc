// Connected shells of triangles, such as the outside of a solid, or the surface of a cavity in it.
//
//   const std::vector<FacetShell> shells = getFacetShells(solid.getFacets());
//   const std::vector<int> outer = findOuterShells(shells, solid.getFacets().points);
#pragma once

#include "host/geometry/polygons/FacetedTopology.h"

using FacetShell = std::vector<Triangle>;

// Splits the triangles into shells that share no points, or are closed and merely touch.
std::vector<FacetShell> getFacetShells(const FacetedTopology& facets);

// Whether every edge is used equally often in both directions.
bool isClosed(std::span<const Triangle> triangles);

// Returns the volume of a closed shell. Negative if its triangles face inwards, as those around a cavity do.
double getEnclosedVolume(std::span<const Triangle> triangles, std::span<const XYZ> points);

// Returns for each closed shell the index of the outer shell of its solid: its own or, for a cavity, that of the
// smallest shell around it.
std::vector<int> findOuterShells(std::span<const FacetShell> shells, std::span<const XYZ> points);
