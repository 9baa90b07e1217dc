// Finds the location line of a wall, which the host needs in the middle. Files give an outline in plan, mostly with an
// axis that may be off centre.
#pragma once

#include <memory>

#include "host/geometry/curves/CurveLoop.h"

// Lengths are in feet.
struct LocationLine {
    std::unique_ptr<GCurve> curve;    // through the middle of the outline
    double thickness = 0;
};

// Finds the line along the axis or, without one, along the longest side of the outline. Fails if the outline is open or
// not equally thick everywhere, if there is no axis and the longest side is curved, or if the host can't build a wall
// along the line.
Err findLocationLine(const CurveLoop& outline, const GCurve* axis, LocationLine& line);
