// How surfaces look: their colour, how far one sees through them, how they shine. A style of the file becomes a
// material of the document.
#pragma once

#include "module/import/shapes/looks/MaterialData.h"
#include "module/import/shapes/looks/StyledItems.h"

// The shapes and the record of the target get the material, where they have none. A record of a material
// takes the look alone.
Err processIFCSurfaceStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);

// Reads all elements of the style that the host can show. Fails when there is none.
Err processIFCSurfaceStyle(const IFCAnyHandle& style, MaterialLook& look);
