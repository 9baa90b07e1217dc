// Colours as a file gives them, packed as the host wants them.
#pragma once

#include "IFCHandleOrValue.h"
#include "host/base/ItfGenericError.h"
#include "host/document/display/Styles.h"

// Of an IfcColourRgb or a predefined colour, black for a name that nobody knows. Fails for any other.
Err processIFCColour(const IFCAnyHandle& colour, PackedColor& color);

// Fails without a value. What lies outside 0 to 1 is taken for the nearest colour.
Err processIFCColourRgb(const IFCAnyHandle& colour, PackedColor& color);

enum class ColourOrFactor { Colour = 1, Factor = 2 };
// Writes the color or the factor, and which of them it was.
Err processIFCColourOrFactor(const IFCHandleOrValue& select, PackedColor& color, float& factor, ColourOrFactor& kind);
