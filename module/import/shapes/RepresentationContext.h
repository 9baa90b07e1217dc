// Reads the scale of a representation context.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

// Returns 0.02 for a plan at 1:50, and 1 if a subcontext gives no scale. The project walk reads the coordinate system.
// Fails for contexts without geometry.
Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, double& targetScale);
