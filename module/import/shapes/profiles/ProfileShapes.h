// Profiles that are given by their sizes: rectangles, circles, ellipses and steel sections. Each has a row in
// ProfileShapes.cpp; what it looks like is said by its corners and their radii.
#pragma once

#include "IFCAnyHandle.h"
#include "host/document/interop/ItfInfo.h"
#include "host/geometry/curves/CurveLoop.h"

// Appends the outline and then the hole, if there is one, both in the frame. Fails, with a warning, for sizes that are missing or
// impossible.
Err processIFCParameterizedProfileDef(const IFCAnyHandle& profile, ItfImportInfo& frame, double angleScale, std::vector<CurveLoop>& loops);
