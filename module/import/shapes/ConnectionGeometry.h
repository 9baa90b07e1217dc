// Where two things touch: a room and what bounds it, a wall and the next.
//
//   Arr<CurveLoop> outlines;
//   if (Err err = processIFCConnectionGeometry(relation.get("ConnectionGeometry"), importer, outlines)) return err;
#pragma once

#include "ImporterIFC.h"
#include "host/geometry/curves/CurveLoop.h"

// Appends the outline of the surface on the relating element and those of its holes, or the curve that is given in place
// of a surface. Things that touch in a point have none.
//
// After a failure nothing is appended. A hole that can't be read is left out.
Err processIFCConnectionGeometry(const IFCAnyHandle& geometry, ImporterIFC& importer, Arr<CurveLoop>& outlines);
