// Reads how areas are filled: with hatches or a colour. The styles become fill patterns of the document.
#pragma once

#include "module/import/shapes/styles/StyledItems.h"

// Fills the face of the target, or sets the cut pattern of its material. Patterns of materials keep their size on
// paper, and those of other areas their size in the model. Tiles are left out, with a warning. Fails if nothing is
// left.
Err processIFCFillAreaStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);
