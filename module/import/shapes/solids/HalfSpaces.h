// Half spaces have no end, and the host cuts with solids. So they become prisms that reach out of what they cut.
#pragma once

#include "host/geometry/curves/BBox.h"
#include "module/import/shapes/solids/ExtrusionData.h"

class ImportSession;

// What it takes away from things in the box. Without loops when it doesn't reach them.
Err processIFCHalfSpaceSolid(const IFCAnyHandle& halfSpace, ImportSession& session, const BBox& extent,
                             IFCExtrusion& volume);
