// Reads surfaces that aren't faces of a body: bounded planes and extruded curves.
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"

// Appends the outline of an IfcCurveBoundedPlane and then its holes, in document coordinates. Bad holes are left out.
// Fails, and appends nothing, if the outline can't be read.
Err readBoundedPlane(const IFCAnyHandle& surface, ImportSession& session, std::vector<CurveLoop>& outlines);

// The curves of an IfcSurfaceOfLinearExtrusion, and the vector by which they are extruded.
struct SweptCurves {
    std::vector<CurveLoop> curves;
    XYZ path;
};
Err readSweptCurves(const IFCAnyHandle& surface, ImportSession& session, SweptCurves& swept);
