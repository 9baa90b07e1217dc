// Outlines and paths of the host as one two-dimensional curve each.
//
//   IFCAnyHandle axis = createCurveFromCurveLoop(session, path, Plane(), {0, 0, 1});
//
// They are seen along the direction and written in the coordinates of the plane, in the file's unit. With an arc among
// lines, the curve is an IfcCompositeCurve; otherwise it is an IfcPolyline, that of a closed loop ending with its first
// point. An empty handle when the direction runs along the plane, or nothing of the loop is left. Needs a transaction.
#pragma once

#include "module/export/geometry/FlatCurves.h"

IFCAnyHandle createCurveFromCurveLoop(ExportSession& session, const CurveLoop& loop, const Plane& plane,
                                      const XYZ& direction);

// --- in two steps ----------------------------------------------------------------------------------------------------

// Lines that are seen end-on are left out. Null for an arc that is seen on edge.
std::unique_ptr<CurveLoop> flattenLoop(const CurveLoop& loop, const Trf& toPlane);

// IFC2x2 has arcs only in what leaves its plane straight. Elsewhere they become polylines.
enum class ArcForm { Kept, Polyline };
ArcForm getArcForm(const ExportSession& session, const Plane& plane, const XYZ& direction);

IFCAnyHandle createCurveFromFlatLoop(ExportSession& session, const CurveLoop& flat, ArcForm arcs);
