// Surfaces that are no faces of a body: a piece of a plane, and what a curve leaves behind on its way.
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"

// Of an IfcCurveBoundedPlane: its outline and then its holes, which lie in the model. A hole that can't be read is left
// out. After a failure the outlines may be incomplete.
Err readBounds(const IFCAnyHandle& surface, ImportSession& session, std::vector<CurveLoop>& outlines);

// Of an IfcSurfaceOfLinearExtrusion: where its curves start, and how far they go.
struct SweptCurves {
    std::vector<CurveLoop> start;
    XYZ way;
};
Err readSweptCurves(const IFCAnyHandle& surface, ImportSession& session, SweptCurves& swept);
