// What floors and roofs look like from above: their outlines, their thickness and the area that they cover.
#pragma once

#include "host/geometry/solids/Geometry.h"

class Element;

// One flat part of a floor or roof, seen from the side that it is drawn on: a floor's top, a roof's underside.
struct HostBoundaryPart {
    const Face* face;    // valid until the document changes
    CurveLoop outline;
    XYZ origin;          // in the middle of it
    XYZ normal;          // of the face opposite
};
struct HostBoundary {
    double thickness = 0;                  // at right angles to the parts, in feet
    std::vector<HostBoundaryPart> parts;
};
// Whether the element consists of flat parts, equally thick, whose two sides lie straight above each other. Ceilings and roofs by
// face never do.
bool canSupportHostBoundary(const Element& element, HostBoundary& boundary);

// Of a roof, in square feet. Skylights are part of it. Fails for anything else.
Err computeRoofProjectedArea(const Element& element, double& area);
