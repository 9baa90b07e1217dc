// Cuts off the ends of prisms, such as the thousands of beams in a steel frame. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Subtracts a simple, convex tool that cuts one end off a prism. Fails in all other cases, and changes nothing.
Err trimEnd(Geometry& solid, const Geometry& tool);
