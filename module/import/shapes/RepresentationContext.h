// What a shape's context says of its scale.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

// 0.02 for a plan that is meant for 1:50, and 1 when a subcontext doesn't say. Where the world is, the project walk has
// read. Fails for contexts without geometry.
Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, double& targetScale);
