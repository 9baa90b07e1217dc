// Turns half-spaces into prisms, which can be stored and subtracted like any other cut. The prisms end outside the body
// that is cut.
#pragma once

#include "host/geometry/curves/BBox.h"
#include "module/import/shapes/solids/ExtrusionData.h"

class ImportSession;

// Returns the prism that replaces the half-space for a body with this extent. If the prism has no loops, the half-space
// doesn't reach the body.
Err processIFCHalfSpaceSolid(const IFCAnyHandle& halfSpace, ImportSession& session, const BBox& extent,
                             IFCExtrusion& volume);
