// Reads line styles: pattern, width and colour. They become subcategories of the document's lines.
#pragma once

#include "module/import/shapes/styles/StyledItems.h"

// Gives the line style to the curves and nodes of the target. If its record is that of a material, only sets the
// colour, unless the material has one already.
Err processIFCCurveStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);
