// Faces that nearly coincide, made to coincide. An opening that ends a hair before the wall's face would leave a skin
// there that nobody drew. For host/geometry itself.
#pragma once

#include "host/geometry/booleans/FlatSolid.h"

// Moves the planes of the tool that stray less than a vertex from one of the solid's, on their faces and wherever
// both solids are. Gaps in the solid that are thinner than a vertex go first: cut through, their edges would be too
// short to be kept. Returns whether there were any.
bool alignPlanes(FlatSolid& solid, const BBox& solidBox, FlatSolid& tool, const BBox& toolBox, const PointPool& points);

// The same for all planes that come near each other, also within one solid and whichever way they look: what is thinner
// than a vertex goes. The solid's planes stay rather than the tool's, and those of large faces rather than others.
void joinPlanes(FlatSolid& solid, FlatSolid& tool, const PointPool& points);

// Puts each corner where the planes of its faces meet, and numbers it among the points. Otherwise two faces would find
// two corners where there is one, for files round theirs.
void settleCorners(FlatSolid& solid, const PointPool& given, PointPool& points);

// The same for solids that have curved faces beside their flat ones: the tool keeps its shape, and moves as a whole.
void alignToFlatFaces(const Geometry& solid, Geometry& tool);
