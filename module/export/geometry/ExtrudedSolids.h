// Solids that are extruded from outlines of the host: walls, slabs, columns and openings, most of a building.
//
//   IFCAnyHandle solid;
//   if (Err err = createExtrudedSolidFromCurveLoop(session, outlines, plane, {0, 0, 1}, height * session.getLinearScale(), solid))
//       return err;
//
// The first outline is the outer one, the others are holes; how they run doesn't matter. They are moved along the direction
// onto the plane. The depth is measured at right angles to the plane, in the file's unit. The solid gets the material of the
// element that is being exported. A transaction is needed.
//
// With a `base` the solid begins at 0, and the base is where it belongs, as the file sees it: copies of one solid have each a
// place of their own.
//
// Fails, and hands out nothing, for outlines that are open, cross or enclose nothing, and for a direction along the plane.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"
#include "module/export/session/ExportSession.h"

Err createExtrudedSolidFromCurveLoop(ExportSession& session, std::span<const CurveLoop* const> outlines, const Plane& plane,
                                     const XYZ& direction, double depth, IFCAnyHandle& solid, XYZ* base = nullptr);

// --- equal solids look alike in files, wherever somebody began to draw their outlines ---

// Looks the way of the direction. The x axis runs along the longest line of the outline, from where that starts.
Err getPlaneAlongLongest(const CurveLoop& outline, const XYZ& direction, Plane& plane);
// Copies that begin where they run farthest along the plane's x axis.
std::vector<CurveLoop> putInOrder(std::span<const CurveLoop> outlines, const Plane& plane, const XYZ& direction);
