// Reads colours into the packed format of the host.
#pragma once

#include "IFCHandleOrValue.h"
#include "host/base/ItfGenericError.h"
#include "host/document/display/Styles.h"

// Reads an IfcColourRgb or a predefined colour. Unknown names become black. Fails for anything else.
Err processIFCColour(const IFCAnyHandle& colourEntity, PackedColor& color);

// Reads an IfcColourRgb. Fails for an empty handle. Numbers outside 0 to 1 are clamped.
Err processIFCColourRgb(const IFCAnyHandle& colourEntity, PackedColor& color);

enum class ColourOrFactor { Colour = 1, Factor = 2 };
Err processIFCColourOrFactor(const IFCHandleOrValue& select, PackedColor& color, float& factor, ColourOrFactor& kind);
