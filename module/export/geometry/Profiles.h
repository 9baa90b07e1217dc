// Areas that solids are extruded from.
//
//   IFCAnyHandle profile = createProfile(session, flatLoops, plane, ArcForm::Kept);
//
// The loops are flat: in the coordinates of the plane, in feet. The first one is the outer one, the others are holes. A
// transaction is needed.
#pragma once

#include "IFCMeasureValue.h"
#include "module/export/geometry/LoopCurves.h"

// An IfcRectangleProfileDef or IfcCircleProfileDef where the loops are one, as other programs like to edit those. Otherwise
// an IfcArbitraryClosedProfileDef, with voids when there are holes; that one turns the loops as files have them. An empty
// handle without an outer curve.
IFCAnyHandle createProfile(ExportSession& session, std::span<CurveLoop> flat, const Plane& plane, ArcForm arcs);

struct RectangleProfile {
    IFCAnyHandle position;            // its centre and the direction of its width
    IFCMeasureValue width, height;    // in the file's unit
};
// The width is the side that the loop starts with, or the other one where the y axis of the plane rises. False for anything but
// one rectangle.
bool getRectangleFromCurveLoop(ExportSession& session, std::span<const CurveLoop> flat, const Plane& plane,
                               RectangleProfile& rectangle);
