// Booleans of solids with flat faces, without the solid kernel: nearly all cuts of a building, and a hundred times
// faster. For host/shapes itself.
#pragma once

#include "host/shapes/Solids.h"

// Fails, and changes nothing, when a face is curved or the faces of the result don't close: the kernel may know better.
Err combineFlatSolids(Geometry& first, const Geometry& second, BooleanType type);
