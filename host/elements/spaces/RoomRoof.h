// Rooms under a sloping roof.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Clips a room's space by the roof of the body that the room had in its file. Each slope is extended as a plane,
// because the room may have become larger. Slopes with a part of the body above this plane are ignored, such as those
// of dormers.
void cutByRoof(Geometry& space, const Geometry& bodyInFile);
