// Rooms under a roof are lower than their highest place.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Cuts a space off where a body ends that was measured there before, and as far beyond its sides as the roof may go on.
// Only slopes with all of the body below them count: those of a dormer or a valley end somewhere.
void cutByRoof(Geometry& space, const Geometry& measured);
