// Solids that are extruded from outlines of the host: walls, slabs, columns and openings, most of a building.
//
//   const IFCAnyHandle solid = createExtrudedSolid(session, outlines, plane, {0, 0, 1}, height * session.getLinearScale());
//
// The first outline is the outer one, the others are holes; how they run doesn't matter. They are moved along the
// direction onto the plane. The depth is measured at right angles to the plane, in the file's unit. The solid gets the
// material of the element that is being exported. A transaction is needed.
//
// Empty for outlines that are open, cross or enclose nothing, and for a direction along the plane.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"
#include "module/export/session/ExportSession.h"

// Equal solids look alike in files: each outline begins where it runs farthest along the plane's x axis.
IFCAnyHandle createExtrudedSolid(ExportSession& session, std::span<const CurveLoop> outlines, const Plane& plane,
                                 const XYZ& direction, double depth);

// Looks the way of the direction. The x axis runs along the longest line of the outline, from where that starts.
Err getPlaneAlongLongest(const CurveLoop& outline, const XYZ& direction, Plane& plane);
