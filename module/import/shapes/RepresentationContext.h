// Reads the scale of a representation context.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

// Sets `targetScale` to the scale in the file, such as 0.02 for a plan at 1:50, or to 1 if there is none. The project
// walk reads the coordinate system. Fails for contexts without geometry, and for subcontexts that are nested too deeply
// or in a cycle.
Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, double& targetScale);
