// An outline of straight sides and rounded corners in the plane of its profile.
#pragma once

#include "host/document/interop/ItfInfo.h"
#include "host/geometry/curves/CurveLoop.h"

// In file units. The radius rounds a corner off, or fills it when it points inwards.
struct ProfileCorner {
    double x, y, radius = 0;
};
using ProfileOutline = std::vector<ProfileCorner>;

// In feet, where the transforms on the import's stack put it. Fails for sides without length, and for radii that need
// more of a side than there is.
Err makeCurveLoop(const ProfileOutline& outline, const ItfImportInfo& info, CurveLoop& loop);
