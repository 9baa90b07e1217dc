// Writes open surfaces, such as terrain. A transaction is needed.
#pragma once

#include "module/export/geometry/ShapeRepresentations.h"

class GRep;

// Representations of a piece of ground.
struct GroundShape {
    IFCAnyHandle body, footPrint;
};
// Writes all faces of the graphics as one surface model. The outlines of meshes, and separate curves other than
// polylines, become the footprint, seen from above. Without faces, both representations are empty. With fewer than two
// curves, the footprint is empty.
GroundShape createFaceBasedSurfaceModelShape(ExportSession& session, const Element& element, const GRep& graphics);
