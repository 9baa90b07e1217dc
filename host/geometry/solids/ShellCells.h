// Separates the cells of shells that are divided by internal faces. Some programs write such a face once, others from
// both sides, and its orientation varies. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/ShellSides.h"

// Makes each enclosed cell a separate solid, so that both of two adjacent cells have the face between them. It doesn't
// matter how often the file contains that face, or with which orientation. A cell surrounded only by others is a cavity
// if its faces point into it or, in a shell that is inside out, away from it. Changes nothing if a face has the same
// cell on both sides, as in an open shell.
void separateCells(std::vector<ShellFace>& faces, const PointPool& points);
