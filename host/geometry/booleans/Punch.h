// Holes through solids where the tool meets no edge: pipes through slabs, round windows, shafts. For host/geometry itself.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Takes the tool out of the solid. Fails, and changes nothing, when the tool is no prism or comes near an edge or a
// curved face of the solid: that takes a general boolean.
Err punchHole(Geometry& solid, const Geometry& tool);
