// Creates profiles for extrusions.
//
//   IFCAnyHandle profile = createProfile(session, flatLoops, plane, ArcForm::Kept);
//
// The loops are flat: in the coordinates of the plane, in feet. The first one is the outer one, the others are holes. A
// transaction is needed.
#pragma once

#include "module/export/geometry/LoopCurves.h"

// Creates an IfcRectangleProfileDef or IfcCircleProfileDef if possible, because other programs can edit these more
// easily. Otherwise creates an IfcArbitraryClosedProfileDef, with voids if there are holes, and may reverse the loops
// in `flatLoops`. Returns an empty handle if the outer loop can't be written.
IFCAnyHandle createProfile(ExportSession& session, std::span<CurveLoop> flatLoops, const Plane& plane, ArcForm arcForm);
