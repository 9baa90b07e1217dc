// Makes one face of flat faces that lie side by side in one plane, and one edge of lines that go on straight.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Whether nobody would see a seam between two faces in one plane.
bool lookAlike(const Face& a, const Face& b);

// Only faces that look alike become one.
void mergeFlatNeighbours(Geometry& geometry);
