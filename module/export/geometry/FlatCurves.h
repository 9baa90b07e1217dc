// Curves of the host as curves that lie in a plane, which is what profiles, axes and footprints consist of.
//
//   Trf toPlane;
//   if (Err err = getTrfToPlane(plane, direction, toPlane)) return err;
//   IFCAnyHandle footprint = createFlatCurve(session, *curve.transformed(toPlane));
//
// Flat means: in the coordinates of the plane, with nothing left in z, and still in feet. Only the entities are in the
// file's unit. They need a transaction.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"
#include "module/export/session/ExportSession.h"

// Moves points along the direction onto the plane, and into its coordinates. Fails for a direction along the plane.
Err getTrfToPlane(const Plane& plane, const XYZ& direction, Trf& toPlane);

struct FlatCurveOptions {
    TessEpsCntrl tessellation;
    bool tessellateConics = false;
};
// A line becomes an IfcPolyline of two points. An arc or ellipse becomes an IfcCircle or IfcEllipse, trimmed unless it
// goes all the way round, and always running counter-clockwise. Anything else becomes an IfcPolyline along the curve;
// points that the host repeats in one of its own stay. An empty handle for a curve without length.
IFCAnyHandle createFlatCurve(ExportSession& session, const GCurve& flat, const FlatCurveOptions& options = {});

// An arc or ellipse around that position, an entity with the curve's own axes.
IFCAnyHandle createConicAt(ExportSession& session, const GConic& conic, const IFCAnyHandle& position);
// An arc or ellipse without ends.
bool isFullTurn(const GCurve& curve);

// Curves head to tail, as one curve: an IfcCompositeCurve, or an IfcPolyline through points along them. An empty handle
// when there are none.
IFCAnyHandle createCompositeCurve(ExportSession& session, std::span<const GCurve* const> flat);
IFCAnyHandle createPolylineAlong(ExportSession& session, std::span<const GCurve* const> flat, bool isClosed,
                                 const TessEpsCntrl& tessellation = {});
