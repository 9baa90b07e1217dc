// Writes an outline or path of the host as a single two-dimensional curve.
//
//   IFCAnyHandle axis = createCurveFromCurveLoop(session, path, Plane(), {0, 0, 1});
//
// The loop is projected along the direction, and written in the plane's coordinates and the file's unit. A loop of
// lines and circular or elliptical arcs becomes an IfcCompositeCurve, unless ArcForm says otherwise. All others,
// including those of lines only, become an IfcPolyline, which ends with its first point if the loop is closed. The
// result is empty if the direction lies in the plane, an arc is seen edge-on, or nothing of the loop is left. Needs a
// transaction.
#pragma once

#include "module/export/geometry/FlatCurves.h"

IFCAnyHandle createCurveFromCurveLoop(ExportSession& session, const CurveLoop& loop, const Plane& plane,
                                      const XYZ& direction);

// --- the same in two steps -------------------------------------------------------------------------------------------

// Projects the loop into a plane with the transform from getTrfToPlane. Leaves out lines that are parallel to the
// direction of projection. Returns null if another curve can't be projected, such as an arc that is seen edge-on.
std::unique_ptr<CurveLoop> projectLoopToPlane(const CurveLoop& loop, const Trf& toPlane);

// How arcs are written. In files without ellipses, such as IFC2x2, the arcs of oblique extrusions become polylines.
enum class ArcForm { Kept, Polyline };
ArcForm getArcForm(const ExportSession& session, const Plane& plane, const XYZ& direction);

IFCAnyHandle createCurveFromFlatLoop(ExportSession& session, const CurveLoop& flat, ArcForm arcForm);
