// Separates the cells of shells that are divided by internal faces. Some programs write such a face once, others from
// both sides, and its orientation varies. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/ShellFaces.h"

// Makes each enclosed cell a separate solid, so that adjacent solids both have the face between them. A cell without a
// face to the outside is left empty if its faces are oriented like those of a cavity. Changes nothing if a face has the
// same cell on both sides, as in an open shell.
void separateCells(std::vector<ShellFace>& faces, const PointPool& points);
