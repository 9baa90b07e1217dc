// Beams and columns that are cut off at an end, by the thousand in a steel frame. For host/geometry itself.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Takes the tool out of the solid. Fails, and changes nothing, when the solid is no prism, or the tool doesn't take
// just one end of it: that takes a general boolean.
Err trimEnd(Geometry& solid, const Geometry& tool);
