// Describes a wall with an edited elevation in a way that other programs understand: as a plain wall, clipped to the
// convex hull of the elevation, with openings for holes and notches. A notch counts as a hole if the edge that it
// interrupts reaches both ends of the wall, as at a doorway or a pocket for a beam. Other notches, such as between two
// roofs, are outside the wall, so its gross quantities exclude them.
#pragma once

#include "IFCValueRecords.h"
#include "host/elements/shells/VWall.h"

struct ElevationParts {
    // Sides of the elevation's convex hull that a plain wall doesn't have, such as the slopes of a gable. Normals point
    // away from the wall.
    std::vector<Plane> clips;
    // Outlines in the plane of the elevation.
    std::vector<CurveLoop> holes;      // including notches in an edge that reaches both ends of the wall
    std::vector<CurveLoop> notches;    // all other notches
};

// Divides the wall's elevation into these parts, or leaves them empty if it isn't edited. Fails if the wall can't be
// described like this, for example because the outline has arcs or extends beyond the wall's ends. `parts` may then be
// incomplete.
Err readElevation(const VWall& wall, ElevationParts& parts);
