// Writes solids that are extruded from outlines, such as walls, slabs, columns and openings.
//
//   const IFCAnyHandle solid =
//       createExtrudedSolid(session, outlines, plane, {0, 0, 1}, height * session.getLinearScale());
//
// The first outline is the outer one, the others are holes; their orientation doesn't matter. They are projected onto
// the plane along the direction. The depth is measured perpendicular to the plane, in the file's unit. The solid gets
// the surface style of the current element's material, if possible. A transaction is needed.
//
// The result is empty if outlines are open or intersect, if the outer one encloses nothing, if the direction lies in
// the plane, or if the depth isn't positive. Holes that enclose nothing are ignored.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"
#include "module/export/session/ExportSession.h"

// Creates the solid. Each outline starts with the curve whose direction is closest to the plane's x axis, so that equal
// solids are written in the same way.
IFCAnyHandle createExtrudedSolid(ExportSession& session, std::span<const CurveLoop> outlines, const Plane& plane,
                                 const XYZ& direction, double depth);

// Returns the plane of the outline, facing the direction. Its origin is the start of the longest curve. If this is a
// line, the x axis runs along it. Fails if the outline isn't planar.
Err getPlaneAlongLongestCurve(const CurveLoop& outline, const XYZ& direction, Plane& plane);
