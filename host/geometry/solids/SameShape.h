// Recognises that two solids have the same shape in different positions, like copies of a chair.
#pragma once

#include "host/geometry/curves/Trf.h"
#include "host/geometry/solids/Geometry.h"

// Succeeds if the second solid is the first one, moved and rotated, and sets `aToB`. Mirror images are different
// shapes. Symmetrical solids, such as boxes, have several such transforms, and any of them is returned.
Err areGeometriesEqual(const Geometry& a, const Geometry& b, Trf& aToB);
