// Takes away from flat faces what is too thin or too short to be seen. For host/geometry itself.
#pragma once

#include "host/geometry/booleans/FlatSolid.h"

// Corners that no longer turn go, and so do edges shorter than a vertex, seams and thorns. Nothing may be left. Fails
// when the faces don't close; the solid is of no use then.
Err cleanFlatSolid(FlatSolid& solid, const PointPool& points);
