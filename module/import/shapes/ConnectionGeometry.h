// Where two things touch: a room and what bounds it, a wall and the next.
//
//   std::vector<CurveLoop> outlines;
//   if (Err err = processIFCConnectionGeometry(relation.get("ConnectionGeometry"), session, outlines)) return err;
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"

// Appends the outline of the surface on the relating element and those of its holes, or the curve that is given in
// place of a surface. Things that touch in a point have none.
//
// After a failure nothing is appended. A hole that can't be read is left out.
Err processIFCConnectionGeometry(const IFCAnyHandle& geometry, ImportSession& session,
                                 std::vector<CurveLoop>& outlines);
