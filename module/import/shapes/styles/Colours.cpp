#include "module/import/shapes/styles/Colours.h"

#include <cmath>

#include "host/base/Err.h"
#include "module/import/session/ImportDiagnostics.h"

// Converts a colour component from the range 0 to 1 to the range 0 to 255, and NaN to 0.
static int toByte(double component) {
    return component > 0 ? static_cast<int>(std::fmin(component, 1) * 255 + 0.5) : 0;
}

static Err processIFCPreDefinedColour(const IFCAnyHandle& colour, PackedColor& color) {
    // clang-format off
    constexpr struct { const char* name; PackedColor color; } predefinedColourTable[] = {
        {"black",    packColor(0, 0, 0)},
        {"blue",     packColor(0, 0, 255)},
        {"green",    packColor(0, 255, 0)},
        {"red",      packColor(255, 0, 0)},
        {"white",    packColor(255, 255, 255)},
        {"yellow",   packColor(255, 255, 0)},
        {"magenta",  packColor(255, 0, 255)},
        {"cyan",     packColor(0, 255, 255)},
        {"by layer", packColor(0, 0, 0)},
    };
    // clang-format on
    if (!colour.hasValue()) return refuseWithoutValue(colour, "IfcPreDefinedColour", kNoHandle);
    const AString name = colour.getString("Name");
    for (const auto& row : predefinedColourTable)
        if (name.compareNoCase(row.name) == 0) {
            color = row.color;
            return 0;
        }
    dbgWarn("IFC: IfcPreDefinedColour: unknown color: %s, reverting to black.", name);
    color = 0;
    return 0;
}

Err processIFCColour(const IFCAnyHandle& colour, PackedColor& color) {
    if (!colour.hasValue()) return failWith(kNotImported, "IFC: Expected IfcColour, found '$'.");
    if (colour.isType(IFCEntityType::IfcColourRgb)) return processIFCColourRgb(colour, color);
    if (colour.isType(IFCEntityType::IfcPreDefinedColour)) return processIFCPreDefinedColour(colour, color);
    return failWith(kNotImported, "IFC: Can't handle unknown type of IfcColour.");
}

Err processIFCColourRgb(const IFCAnyHandle& colour, PackedColor& color) {
    if (!colour.hasValue()) return refuseWithoutValue(colour, "IfcColourRgb", kNoHandle);
    color = packColor(toByte(colour.getReal("Red")), toByte(colour.getReal("Green")), toByte(colour.getReal("Blue")));
    return 0;
}

Err processIFCColourOrFactor(const IFCHandleOrValue& select, PackedColor& color, float& factor, ColourOrFactor& kind) {
    if (!select.hasValue()) return failWith(kNotImported, "Expected IfcColourOrFactor, found $.");
    if (const IFCAnyHandle& colour = select.getHandle(); colour.hasValue()) {
        if (!colour.isType(IFCEntityType::IfcColourRgb))
            return failWith(kNotImported, "Unknown type for IfcColourOrFactor, ignoring.");
        kind = ColourOrFactor::Colour;
        return processIFCColourRgb(colour, color);
    }
    const EDMSelect& number = *select.getValue().getEDMVal();
    if (number.getPrimitiveType() != IFCDataPrimitiveType::Real)
        return failWith(kNotImported, "Unknown type for IfcColourOrFactor, ignoring.");
    kind = ColourOrFactor::Factor;
    factor = static_cast<float>(number.asDouble());
    return 0;
}
