// How surfaces look: their colour, how far one sees through them, how they shine.
#pragma once

#include "module/import/styles/MaterialData.h"

// Reads all elements of the style that the host can show. Fails when there is none.
Err processIFCSurfaceStyle(const IFCAnyHandle& style, IFCImportMaterialData& look);
