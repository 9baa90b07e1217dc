// Walls under a roof: the body is cut by planes. What only makes the wall lower, or gives a straight wall another
// outline when it is seen from the side, needs no cut.
#pragma once

#include "module/import/shapes/solids/ExtrusionData.h"

// Takes cuts that lie level out of the list, and shortens the body instead.
void applyLevelCuts(IFCExtrusion& body, std::vector<IFCExtrusion>& cuts);

// The outline of the cut body seen from the side, whose normal is given. Nothing when it isn't the same all the way
// through; otherwise no cut is left.
std::optional<CurveLoop> findElevation(const IFCExtrusion& body, const XYZ& side, std::vector<IFCExtrusion>& cuts);

// Cuts end a little beyond the wall, or where it ends itself. They go on from there, for users may make the wall
// longer, higher or thicker.
void runOnBeyondWall(const IFCExtrusion& body, const GCurve& line, std::vector<IFCExtrusion>& cuts);
