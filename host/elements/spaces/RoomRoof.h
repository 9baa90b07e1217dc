// Rooms under a sloping roof.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Trims a space by the roof of a body that was measured there before, extended beyond its sides. Only slopes with all
// of the body below them count, because those of a dormer or a valley end somewhere.
void cutByRoof(Geometry& space, const Geometry& measured);
