// What a shape's context says about its coordinates.
#pragma once

#include "module/import/session/ImportSession.h"

struct IFCContextSettings {
    int dimension = 3;
    double targetScale = 1;           // 0.02 for a plan that is meant for 1:50
    double precision = kTolerance;    // feet
};

// Of a context or, with what it leaves to its parents, a subcontext. Where the world is, the project walk has read. Fails for
// contexts without geometry.
Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, ImportSession& session, IFCContextSettings& settings);
