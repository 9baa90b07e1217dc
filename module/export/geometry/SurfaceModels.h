// Writes surfaces that enclose nothing. A transaction is needed.
#pragma once

#include "module/export/geometry/ShapeRepresentations.h"

class GRep;

// Writes all faces of the graphics as one surface model, and all other curves and the edges of meshes, seen from above,
// as the footprint. Without faces, nothing is written. With fewer than two curves, the footprint is empty.
struct GroundShape {
    IFCAnyHandle body, footPrint;
};
GroundShape createFaceBasedSurfaceModelShape(ExportSession& session, const Element& element, const GRep& graphics);
