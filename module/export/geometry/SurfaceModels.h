// Surfaces that enclose nothing. A transaction is needed.
#pragma once

#include "module/export/geometry/ShapeRepresentations.h"

class GRep;

// All faces of the graphics as one surface model, and what is drawn besides, with the edges of meshes, seen from
// above. The body is empty, with nothing written, when there are no faces, and the footprint when that is a
// single curve or none.
struct GroundShape {
    IFCAnyHandle body, footPrint;
};
GroundShape createFaceBasedSurfaceModelShape(ExportSession& session, const Element& element, const GRep& graphics);
