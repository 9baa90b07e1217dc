// Cuts off the ends of beams and columns. Steel frames have thousands of them. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Subtracts a simple, convex tool that cuts one end off a prism. Fails in all other cases, and changes nothing.
Err trimEnd(Geometry& solid, const Geometry& tool);
