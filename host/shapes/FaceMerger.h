// Makes one face of flat faces that lie side by side in one plane, and one edge of lines that go on straight. For
// host/shapes itself.
#pragma once

#include "host/shapes/Geometry.h"

// Faces with different materials stay apart.
void mergeFlatNeighbours(Geometry& geometry);
