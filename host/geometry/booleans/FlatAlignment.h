// Makes faces coincide that nearly do. Otherwise, an opening that ends a hair before the wall's face would leave a thin
// skin there. Internal to host/geometry.
#pragma once

#include "host/geometry/booleans/FlatSolid.h"

// Moves planes of the tool onto planes of the solid, if they nearly coincide (within kVertexTolerance). Gaps in the
// solid that are thinner than kVertexTolerance are closed first, because cuts would leave edges too short to be kept.
void alignPlanes(FlatSolid& solid, const BBox& solidBox, FlatSolid& tool, const BBox& toolBox, const PointPool& points);

// Merges planes less than kVertexTolerance apart, even within one solid or with opposite normals, so that thinner parts
// vanish. The solid's planes take precedence over the tool's, and larger faces over smaller ones of the same solid.
// Only moves faces with FlatFace::mayChange.
void mergePlanes(FlatSolid& solid, FlatSolid& tool, const PointPool& points);

// Moves each corner to where the planes of its faces meet, and adds it to `points`. Corners may be off these planes,
// because files round coordinates, and because the functions above move planes.
void alignCorners(FlatSolid& solid, const PointPool& oldPoints, PointPool& points);

// Moves and rotates the tool so that its flat faces coincide with those of the solid, if they nearly do. Otherwise, the
// solid kernel would take long to intersect them. Both solids may also have curved faces.
void alignToFlatFaces(const Geometry& solid, Geometry& tool);
