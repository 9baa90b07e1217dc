// Removes details from flat faces that are too thin or too short to be seen. Internal to host/geometry.
#pragma once

#include "host/geometry/booleans/FlatSolid.h"

// Removes corners in the middle of straight edges, edges shorter than kVertexTolerance, seams and spikes. The result
// may be empty. Fails if the faces don't close; the solid is unusable then.
Err cleanFlatSolid(FlatSolid& solid, const PointPool& points);
