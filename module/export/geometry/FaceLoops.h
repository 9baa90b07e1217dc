// The boundary of a flat face: each outline with the holes in it.
//
//   for (const FaceOutline& outline : getOutlines(face))
//       profile.push_back(convertEdgeLoopToCurveLoop(*outline.outer));
//
// The outer loop runs counter-clockwise about the outward normal, the holes clockwise.
#pragma once

#include "host/geometry/solids/Geometry.h"

struct FaceOutline {
    const EdgeLoop* outer;
    std::vector<const EdgeLoop*> holes;
};

// Returns the outlines of a face, usually only one. They point to loops of the face, which must outlive them.
std::vector<FaceOutline> getOutlines(const Face& face);

// Returns the outline and its holes as curves, including arcs.
std::vector<CurveLoop> getCurveLoops(const FaceOutline& outline);

// Returns the index of the outline if all other loops are holes in it, and -1 otherwise.
int getOuterLoopIndex(std::span<const CurveLoop> loops);
