// Profiles that are given by their sizes: rectangles, circles, ellipses and steel sections. Each has a row in
// ProfileShapes.cpp; what it looks like is said by its corners and their radii.
#pragma once

#include "IFCAnyHandle.h"
#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"

// Appends the outline and then the hole, if there is one, where the transforms on the import's stack put them. Fails,
// with a warning, for sizes that are missing or impossible.
Err processIFCParameterizedProfileDef(const IFCAnyHandle& profile, ImportSession& session,
                                      std::vector<CurveLoop>& loops);
