// A floor or roof as flat parts of one thickness, for exporters that write its sides themselves.
#pragma once

#include "host/base/Arr.h"
#include "host/geometry/curves/CurveLoop.h"

class Face;

struct IFCHostBoundary {
    // Seen from the side that it is drawn on: a floor's top, a roof's underside. Lengths are in feet.
    struct Part {
        const Face* face;     // good until the document changes
        CurveLoop outline;    // without its holes
        XYZ origin;           // in the middle of it
        XYZ normal;           // of the face opposite
    };
    double thickness = 0;    // at right angles to the parts, times the scale
    Arr<Part> parts;
};
