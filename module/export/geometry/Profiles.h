// Creates profiles for extrusions.
//
//   IFCAnyHandle profile = createProfile(session, flatLoops, plane, ArcForm::Kept);
//
// The loops are flat: in the coordinates of the plane, in feet. The first one is the outer one, the others are holes. A
// transaction is needed.
#pragma once

#include "module/export/geometry/LoopCurves.h"

// Creates an IfcRectangleProfileDef or IfcCircleProfileDef if possible, as other programs like to edit those. Otherwise
// it creates an IfcArbitraryClosedProfileDef, with voids if there are holes, and orients the loops as files need them.
// Returns an empty handle if the outer loop can't be written.
IFCAnyHandle createProfile(ExportSession& session, std::span<CurveLoop> flat, const Plane& plane, ArcForm arcs);
