// Joins adjacent outlines, and splits outlines where they run back along themselves.
//
//   std::vector<CurveLoop> holes;
//   if (mergeCurveLoopsAtSharedEdge(loop, neighbour, &holes) == 0) loops.erase(...);    // loop encloses both now
//
// Both loops must have the same orientation. They then run along the shared edge in opposite directions.
#pragma once

#include "host/geometry/curves/CurveLoop.h"

// Adds the area of `other` to `loop`, and leaves only the shared line in `other`. Loops that meet in several places may
// enclose holes, which are returned in `holes`; without it, the merged loop touches itself there. Fails if no line is
// shared, and leaves both loops unchanged.
Err mergeCurveLoopsAtSharedEdge(CurveLoop& loop, CurveLoop& other, std::vector<CurveLoop>* holes = nullptr);

// Splits a loop where it runs back along itself. The largest part stays in `loop`, and the others are appended to
// `holes`. Fails if there is no such place, nothing would be left or the parts lie side by side, and leaves the loop
// unchanged.
Err splitCurveLoopAtOpposedEdges(CurveLoop& loop, std::vector<CurveLoop>& holes);
