// Solids whose sides run from one profile to the next: blends, revolutions and sweeps. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// The movement from one profile to the next: straight, or a rotation about an axis.
struct SkinLeg {
    double angle = 0;    // 0 for a straight movement, otherwise positive
    XYZ center, axis;
};

// Describes a solid by its profiles, and the movements between them.
struct SkinPlan {
    // The profiles, whose curves correspond. Each curve must be able to become an edge; see splitForEdges. The first
    // loop of a profile is the outer one; it runs counter-clockwise about the direction of movement, the others
    // clockwise. If the faces are the sides of a hole, the directions are reversed.
    std::vector<std::vector<CurveLoop>> stations;
    // The legs lead from each station to the next. If there are as many legs as stations, the skin returns to its
    // start.
    std::vector<SkinLeg> legs;
    double volume = -1;    // -1 to take it from the triangles
    bool hasEnds = true;
    // For each curve of the first loop: the face whose history and appearance the curve's side gets. May be empty.
    std::vector<const Face*> sources;
};

// Adds the solid. Fails, and changes nothing, if a side that should have an area has none, or if an end isn't flat.
Err makeSkin(const SkinPlan& plan, Geometry& solid, int madeByElement);
