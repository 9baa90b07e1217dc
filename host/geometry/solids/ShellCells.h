// Separates shells with walls inside them. Some programs write such a wall once, others from both sides, and the
// orientation of its faces varies. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/ShellSides.h"

// Makes each enclosed cell a separate solid, so that a wall between two cells has a face for each. It doesn't matter
// how often the file has the wall, or with which orientation. A cell surrounded only by others is a cavity if its faces
// point into it. Changes nothing if a face has the same cell on both sides, as in an open shell.
void separateCells(std::vector<ShellFace>& faces, const PointPool& points);
