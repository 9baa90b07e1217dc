// Writes open surfaces, such as terrain. A transaction is needed.
#pragma once

#include "module/export/geometry/ShapeRepresentations.h"

class GRep;

// Representations of a piece of ground.
struct GroundShape {
    IFCAnyHandle body, footPrint;
};
// Writes all faces of the graphics as one surface model. Separate curves and the edges of meshes become the footprint,
// seen from above. Without faces, nothing is written. With fewer than two curves, the footprint is empty.
GroundShape createFaceBasedSurfaceModelShape(ExportSession& session, const Element& element, const GRep& graphics);
