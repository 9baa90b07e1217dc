// Describes the flat parts of a floor or roof of constant thickness, for external exporters.
#pragma once

#include "host/base/Arr.h"
#include "host/geometry/curves/CurveLoop.h"

class Face;

struct IFCHostBoundary {
    // A flat part of the floor or roof, in feet. It is described by the side that users draw: the top of a floor, or
    // the underside of a roof.
    struct Part {
        const Face* face;     // valid until the document changes
        CurveLoop outline;    // without its holes
        XYZ origin;           // in the plane of the face, at the centre of the outline's bounding box in plan
        XYZ normal;           // of the opposite face
    };
    double thickness = 0;    // perpendicular to the parts, in feet times the scale given to canSupportHostBoundary
    Arr<Part> parts;
};
