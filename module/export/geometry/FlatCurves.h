// Writes two-dimensional curves, which profiles, axes and footprints consist of.
//
//   Trf toPlane;
//   if (Err err = getTrfToPlane(plane, direction, toPlane)) return err;
//   IFCAnyHandle footprint = createFlatCurve(session, *curve.transformed(toPlane));
//
// Flat curves are in the coordinates of the plane, with z = 0, and in feet. Only the entities are in the file's unit.
// Creating them needs a transaction.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"
#include "module/export/session/ExportSession.h"

// Computes the transform that projects points onto the plane along the direction, into the plane's coordinates. Fails
// if the direction lies in the plane.
Err getTrfToPlane(const Plane& plane, const XYZ& direction, Trf& toPlane);

struct FlatCurveOptions {
    TessEpsCntrl tessellation;
    bool tessellateConics = false;
};
// Writes an arc or ellipse as an IfcCircle or IfcEllipse, trimmed unless it is a full turn, and any other curve as an
// IfcPolyline. Arcs and ellipses become polylines, too, if the options ask for it, or if the schema lacks them. In the
// file, they always run counter-clockwise. Returns an empty handle if a polyline would have no length.
IFCAnyHandle createFlatCurve(ExportSession& session, const GCurve& flat, const FlatCurveOptions& options = {});

// Creates an arc or ellipse. The position is an entity with the centre and the axes of the curve.
IFCAnyHandle createConicAt(ExportSession& session, const GConic& conic, const IFCAnyHandle& position);
bool isFullCircleOrEllipse(const GCurve& curve);

// Write consecutive curves as one: as an IfcCompositeCurve, or as an IfcPolyline along them. Return an empty handle if
// there are no curves.
IFCAnyHandle createCompositeCurve(ExportSession& session, std::span<const GCurve* const> flatCurves);
IFCAnyHandle createPolylineAlong(ExportSession& session, std::span<const GCurve* const> flatCurves, bool isClosed,
                                 const TessEpsCntrl& tessellation = {});
