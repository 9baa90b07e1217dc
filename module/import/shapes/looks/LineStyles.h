// How lines look: their pattern, width and colour. A style of the file becomes a subcategory of the document's lines.
#pragma once

#include "module/import/shapes/looks/StyledItems.h"

// The curves and shapes of the target get the line style. A record of a material takes the colour alone.
Err processIFCCurveStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);
