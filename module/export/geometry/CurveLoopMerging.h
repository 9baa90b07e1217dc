// Joining outlines that lie side by side.
//
//   std::vector<CurveLoop> holes;
//   if (mergeCurveLoopsAtSharedEdge(loop, neighbour, &holes) == 0) loops.erase(...);    // loop encloses both now
//
// The loops run in the same direction, so each takes the shared edge the other way.
#pragma once

#include "host/geometry/curves/CurveLoop.h"

// Takes the other loop's curves in the place of the line that both have; the other keeps its copy of that line alone.
// Loops that meet in several places enclose holes, which come out here; without a list for them the merged loop touches
// itself. Fails, and changes nothing, when no line is shared.
Err mergeCurveLoopsAtSharedEdge(CurveLoop& loop, CurveLoop& other, std::vector<CurveLoop>* holes = nullptr);

// Cuts a loop where it runs along itself. The largest part stays, the others are its holes. Fails, and changes nothing,
// when it doesn't, when nothing would be left, and when the parts lie beside each other.
Err splitCurveLoopAtOpposedEdges(CurveLoop& loop, std::vector<CurveLoop>& holes);
