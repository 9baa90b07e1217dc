// Reads the scale of a representation context.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

// Sets `targetScale` to the number in the file, or to 1 if there is none. For a plan at 1:50, files have either 0.02 or
// 50. The context's coordinate system is read elsewhere, in WorldPosition.h. Fails for contexts without geometry, and
// for subcontexts that are nested too deeply or in a cycle.
Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, double& targetScale);
