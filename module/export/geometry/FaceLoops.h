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

// Nearly always one. They are parts of the face, and live as long.
std::vector<FaceOutline> getOutlines(const Face& face);

// The outline and its holes as curves, arcs among them.
std::vector<CurveLoop> getCurveLoops(const FaceOutline& outline);

// The loop that encloses all others; -1 when there is none.
int getOuterLoopIndex(std::span<const CurveLoop> loops);
