// Reads where two elements touch, such as a room and the wall that bounds it.
//
//   std::vector<CurveLoop> outlines;
//   if (Err err = processIFCConnectionGeometry(relation.get("ConnectionGeometry"), session, outlines)) return err;
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"

// Appends the outline of the connection surface on the relating element and those of its holes, or else the connection
// curve. Elements that touch in a point have neither. A closed curve that is extruded gives two outlines, one at each
// end.
//
// Fails, and appends nothing, if the outline can't be read. Bad holes are left out.
Err processIFCConnectionGeometry(const IFCAnyHandle& geometry, ImportSession& session,
                                 std::vector<CurveLoop>& outlines);
