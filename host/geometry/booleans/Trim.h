// Cuts off the ends of beams and columns. Steel frames have thousands of them. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Subtracts the tool from the solid. Fails, and changes nothing, if the solid isn't a prism, or if the tool isn't
// convex, has curved faces or more than eight faces, or doesn't remove exactly one end.
Err trimEnd(Geometry& solid, const Geometry& tool);
