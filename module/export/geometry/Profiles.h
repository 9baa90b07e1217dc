// Areas that solids are extruded from.
//
//   IFCAnyHandle profile = createProfile(session, flatLoops, plane, ArcForm::Kept);
//
// The loops are flat: in the coordinates of the plane, in feet. The first one is the outer one and runs counter-clockwise,
// the others are holes and run clockwise. A transaction is needed.
#pragma once

#include "IFCMeasureValue.h"
#include "module/export/geometry/LoopCurves.h"

// An IfcRectangleProfileDef or IfcCircleProfileDef where the loops are one, as other programs like to edit those. Otherwise
// an IfcArbitraryClosedProfileDef, with voids when there are holes. An empty handle without an outer curve.
IFCAnyHandle createProfile(ExporterIFC& session, std::span<const CurveLoop> flat, const Plane& plane, ArcForm arcs);

struct RectangleProfile {
    IFCAnyHandle position;            // its centre and the direction of its width
    IFCMeasureValue width, height;    // in the file's unit
};
// The height of an upright rectangle is the side that rises. False for anything but one rectangle.
bool getRectangleFromCurveLoop(ExporterIFC& session, std::span<const CurveLoop> flat, const Plane& plane,
                               RectangleProfile& rectangle);
