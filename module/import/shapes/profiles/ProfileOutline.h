// An outline with straight sides, in the plane of its profile. Its corners may be rounded.
#pragma once

#include "host/document/interop/ItfInfo.h"
#include "host/geometry/curves/CurveLoop.h"

// A corner in file units. The radius rounds a convex corner off and fills a concave one.
struct ProfileCorner {
    double x, y, radius = 0;
};
using ProfileOutline = std::vector<ProfileCorner>;

// Makes a loop in document coordinates, in feet. Fails for sides without length, and for radii that are too large for
// their sides.
Err makeCurveLoop(const ProfileOutline& outline, const ItfImportInfo& info, CurveLoop& loop);
