// Solids whose sides run from one copy of a profile to the next: blends, revolutions and sweeps. For host/shapes
// itself.
#pragma once

#include "host/geometry/solids/Geometry.h"

// The way from one copy of the profile to the next: straight, or a turn about an axis.
struct SkinLeg {
    double angle = 0;    // 0 for a straight way, otherwise positive
    XYZ center, axis;
};

struct SkinPlan {
    // Copies of the profile, curve for curve, ready for edges. The first loop is the outer one; it runs
    // counter-clockwise about the way ahead, the others clockwise.
    std::vector<std::vector<CurveLoop>> stations;
    // From each station to the next. As many legs as stations bring the skin back to its start.
    std::vector<SkinLeg> legs;
    double volume = -1;    // -1 when only the triangles know
    bool hasEnds = true;
    std::vector<const Face*> sources;    // by curve of the first loop: whose history and looks its side takes
};

// Adds the solid. Fails when a side has no area where it should have one, and then changes nothing.
Err makeSkin(const SkinPlan& plan, Geometry& solid, int madeBy);
