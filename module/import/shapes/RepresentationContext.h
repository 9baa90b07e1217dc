// Reads the scale of a representation context.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

// Sets `targetScale` to 0.02 for a plan at 1:50, and to 1 if the file gives no scale. The project walk reads the
// coordinate system. Fails for contexts without geometry.
Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, double& targetScale);
