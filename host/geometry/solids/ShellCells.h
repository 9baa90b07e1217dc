// Shells with walls inside them. Some programs write such a wall once, others from both sides, and few agree on which
// way its faces look. For host/geometry itself.
#pragma once

#include "host/geometry/solids/ShellSides.h"

// Makes each cell that the faces enclose a body of its own. A wall between two of them then has a face for either. It
// makes no difference how often the file has it, nor which way round. A cell that only others surround is a hollow if
// its faces look into it. Changes nothing where a face has the same cell on both sides, as in an open shell.
void separateCells(std::vector<ShellFace>& faces, const PointPool& points);
