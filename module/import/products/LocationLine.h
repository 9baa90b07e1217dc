// Finds the location line of a wall. The host application needs it in the middle of the wall, but files give an outline
// in plan, mostly with an axis that may be off centre.
#pragma once

#include <memory>

#include "host/geometry/curves/CurveLoop.h"

// Lengths are in feet.
struct LocationLine {
    std::unique_ptr<GCurve> curve;    // through the middle of the outline
    double thickness = 0;
};

// Finds the line parallel to the axis or, without one, to the longest side of the outline, which must then be straight.
// Fails if the host can't build a wall with this outline, for example because its thickness varies.
Err findLocationLine(const CurveLoop& outline, const GCurve* axis, LocationLine& line);
