// How areas are filled: with hatches or a colour. A style of the file becomes a fill pattern of the document.
#pragma once

#include "module/import/shapes/looks/StyledItems.h"

// The face of the target gets the filling, and a material is cut so. On materials a pattern keeps its size on paper,
// and on other areas its size in the model. Tiles are left out, with a warning. Fails when nothing is left.
Err processIFCFillAreaStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);
