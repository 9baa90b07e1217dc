// Reads line styles: pattern, width and colour. They become subcategories of the document's lines.
#pragma once

#include "module/import/shapes/styles/StyledItems.h"

// Gives the line style to the curves and nodes of the target. If the target is a material, only sets its colour, unless
// it has one already.
Err processIFCCurveStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);
