// Reads parametric profiles: rectangles, circles, ellipses and steel sections. Each has a row in ProfileShapes.cpp, and
// most are drawn from a list of corners with radii.
#pragma once

#include "IFCAnyHandle.h"
#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"

// Appends the outline and then the hole, if there is one, in document coordinates. Corner radii that don't fit are left
// out. Fails, and warns developers, if the profile can't be drawn with the other sizes.
Err processIFCParameterizedProfileDef(const IFCAnyHandle& profile, ImportSession& session,
                                      std::vector<CurveLoop>& loops);
