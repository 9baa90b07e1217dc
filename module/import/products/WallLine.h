// A wall of the host is built along the line through its middle. Files give an outline in plan, mostly with
// a line beside it.
#pragma once

#include <memory>

#include "host/geometry/curves/CurveLoop.h"

struct WallLine {
    std::unique_ptr<GCurve> curve;    // through the middle of the outline
    double thickness = 0;
};

// Along the axis of the file or, without one, along the longest side of the outline. Fails for an outline that isn't as
// thick everywhere, or that is open.
Err findWallLine(const CurveLoop& outline, const GCurve* axis, WallLine& line);
