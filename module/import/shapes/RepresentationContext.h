// What a shape's context says about its coordinates.
#pragma once

#include "module/import/session/ImportSession.h"

class IFCImportTrfScope;

struct IFCContextSettings {
    int dimension = 3;
    double targetScale = 1;           // 0.02 for a plan that is meant for 1:50
    double precision = kTolerance;    // feet
};

// Of a context or, with what it leaves to its parents, a subcontext. Pushes the world's frame onto the scope, if there
// is one, so that it lies around what is there already. Fails for contexts without geometry, and for frames that can't be read.
Err readRepresentationContext(const IFCAnyHandle& context, ImportSession& session,
                              IFCContextSettings& settings, IFCImportTrfScope* scope = nullptr);
