// Surfaces that enclose nothing: the ground, and the sides of a room. Both need a transaction.
#pragma once

#include "module/export/geometry/ShapeRepresentations.h"

class GCurve;
class GRep;

// All faces of the graphics as one surface model: a Facetation or a SurfaceModel. Fails, and writes nothing, when there are none.
//
// The footprint, which may be null, receives what is drawn besides and the edges of meshes, seen from above. It stays empty when
// that is a single curve or none.
Err createFaceBasedSurfaceModelShape(ExportSession& session, const Element& element, const GRep& graphics, ShapeKind kind,
                                IFCAnyHandleOwner& representation, IFCAnyHandleOwner* footPrint = nullptr);

// The curve, carried along the direction, as an IfcConnectionSurfaceGeometry. It is lowered by the offset, in feet; the depth is
// in the file's unit. Fails for a curve without ends, and for one that rises along the direction.
Err createExtrudedSurfaceFromCurve(ExportSession& session, const GCurve& curve, const XYZ& direction, double depth,
                                   double baseOffset, IFCAnyHandle& connection);
