// Reads surface styles: colour, transparency and highlights. They become materials of the document.
#pragma once

#include "module/import/shapes/styles/MaterialData.h"
#include "module/import/shapes/styles/StyledItems.h"

// Finds or adds the document's material for the style, and gives it to the parts of the target's node that have none.
// If the target has a record for a material, only stores the appearance there.
Err processIFCSurfaceStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);

// Reads all elements of the style that the host can show. Fails if there is none.
Err processIFCSurfaceStyle(const IFCAnyHandle& style, MaterialAppearance& appearance);
