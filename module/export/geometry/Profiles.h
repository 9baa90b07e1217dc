// Areas that solids are extruded from.
//
//   IFCAnyHandle profile = createProfile(session, flatLoops, plane, ArcForm::Kept);
//
// The loops are flat: in the coordinates of the plane, in feet. The first one is the outer one, the others are holes. A
// transaction is needed.
#pragma once

#include "module/export/geometry/LoopCurves.h"

// An IfcRectangleProfileDef or IfcCircleProfileDef where the loops are one, as other programs like to edit those.
// Otherwise an IfcArbitraryClosedProfileDef, with voids when there are holes; that one turns the loops as files have
// them. An empty handle without an outer curve.
IFCAnyHandle createProfile(ExportSession& session, std::span<CurveLoop> flat, const Plane& plane, ArcForm arcs);
