/*
 * Converts IFC colours to packed ones, and reads selects that hold either a colour or a factor.
 * The `kind` result tells the caller which of the two outputs was filled.
 */
#include "module/import/styles/Colours.h"

#include <cmath>

#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportResult.h"

// Adding 0.5 rounds to the nearest byte, as the cast alone would cut off: 0.5 gives 127.5 + 0.5 =
// 128, and 1 gives 255.
static int toByte(double part) { return part > 0 ? static_cast<int>(std::fmin(part, 1) * 255 + 0.5) : 0; }    // of a NaN too

Err processIFCColourRgb(const IFCAnyHandle& colour, PackedColor& color) {
    if (!colour.hasValue()) return giveExpectedValueWarning(colour, "IfcColourRgb", kNoHandle), kNotImported;
    color = packColor(toByte(colour.getReal("Red")), toByte(colour.getReal("Green")), toByte(colour.getReal("Blue")));
    return 0;
}

Err processIFCColourOrFactor(const IFCHandleOrValue& select, PackedColor& color, float& factor, ColourOrFactor& kind) {
    if (!select.hasValue()) return dbgWarn("Expected IfcColourOrFactor, found $."), kNotImported;
    if (const IFCAnyHandle& colour = select.getHandle(); colour.hasValue()) {
        if (!colour.isType(IFCEntityType::IfcColourRgb))
            return dbgWarn("Unknown type for IfcColourOrFactor, ignoring."), kNotImported;
        kind = ColourOrFactor::Colour;
        return processIFCColourRgb(colour, color);
    }
    // Reached only when the select has a value that isn't a handle, so what remains is a plain
    // number.
    const EDMSelect& number = *select.getValue().getEDMVal();
    if (number.getPrimitiveType() != IFCDataPrimitiveType::Real)
        return dbgWarn("Unknown type for IfcColourOrFactor, ignoring."), kNotImported;
    kind = ColourOrFactor::Factor;
    factor = static_cast<float>(number.asDouble());
    return 0;
}
