#include "module/import/shapes/styles/Colours.h"

#include <cmath>

#include "host/base/Err.h"
#include "module/import/session/ImportDiagnostics.h"

// Converts a colour component from the range 0 to 1 to the range 0 to 255, and NaN to 0.
static int toByte(double component) {
    return component > 0 ? static_cast<int>(std::fmin(component, 1) * 255 + 0.5) : 0;
}

static Err processIFCPreDefinedColour(const IFCAnyHandle& colourEntity, PackedColor& color) {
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
    if (!colourEntity.hasValue()) return refuseWithoutValue(colourEntity, "IfcPreDefinedColour", kNoHandle);
    const AString name = colourEntity.getString("Name");
    for (const auto& row : predefinedColourTable)
        if (name.compareNoCase(row.name) == 0) {
            color = row.color;
            return 0;
        }
    dbgWarn("IFC: IfcPreDefinedColour: unknown color: %s, reverting to black.", name);
    color = 0;
    return 0;
}

Err processIFCColour(const IFCAnyHandle& colourEntity, PackedColor& color) {
    if (!colourEntity.hasValue()) return failWith(kNotImported, "IFC: Expected IfcColour, found '$'.");
    if (colourEntity.isType(IFCEntityType::IfcColourRgb)) return processIFCColourRgb(colourEntity, color);
    if (colourEntity.isType(IFCEntityType::IfcPreDefinedColour)) return processIFCPreDefinedColour(colourEntity, color);
    return failWith(kNotImported, "IFC: Can't handle unknown type of IfcColour.");
}

Err processIFCColourRgb(const IFCAnyHandle& colourEntity, PackedColor& color) {
    if (!colourEntity.hasValue()) return refuseWithoutValue(colourEntity, "IfcColourRgb", kNoHandle);
    color = packColor(toByte(colourEntity.getReal("Red")), toByte(colourEntity.getReal("Green")),
                      toByte(colourEntity.getReal("Blue")));
    return 0;
}

Err processIFCColourOrFactor(const IFCHandleOrValue& select, PackedColor& color, float& factor, ColourOrFactor& kind) {
    if (!select.hasValue()) return failWith(kNotImported, "Expected IfcColourOrFactor, found $.");
    if (const IFCAnyHandle& colourEntity = select.getHandle(); colourEntity.hasValue()) {
        if (!colourEntity.isType(IFCEntityType::IfcColourRgb))
            return failWith(kNotImported, "Unknown type for IfcColourOrFactor, ignoring.");
        kind = ColourOrFactor::Colour;
        return processIFCColourRgb(colourEntity, color);
    }
    const EDMSelect& number = *select.getValue().getEDMVal();
    if (number.getPrimitiveType() != IFCDataPrimitiveType::Real)
        return failWith(kNotImported, "Unknown type for IfcColourOrFactor, ignoring.");
    kind = ColourOrFactor::Factor;
    factor = static_cast<float>(number.asDouble());
    return 0;
}
