/*
 * Reads surface styles into a MaterialAppearance, and turns that into a material of the document
 * where one is needed. Reading goes from the style to its shading elements and from there to the
 * highlights; the surface colour has to be stored before the highlights are read, because the
 * smoothness may be measured against it. The session's ImportStyles remembers the material by the
 * style's step id, so a style that was converted once isn't read again for the next item.
 */
#include "module/import/shapes/styles/SurfaceStyles.h"

#include <algorithm>
#include <cmath>

#include "host/base/Err.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/styles/Colours.h"
#include "module/import/shapes/styles/GNodeStyles.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "module/import/shapes/styles/MaterialTable.h"

namespace {

constexpr float kSmoothest = 128;

// Limits the value to the range from 0 to 1: 1.7 becomes 1, and -0.2 becomes 0.
float toRatio(double value) { return value > 0 ? static_cast<float>(std::fmin(value, 1)) : 0; }    // 0 for NaN

// Returns the brightness of the surface as a fraction of that of its highlights, averaged over red, green and blue.
float getRelativeBrightness(PackedColor surface, PackedColor specular) {
    float sum = 0;
    for (int shift : {0, 8, 16}) {
        const float highlight = static_cast<float>(specular >> shift & 0xFF);
        // A channel without any highlight counts as 1, which also avoids dividing by zero. Surface
        // channels of 100, 50 and 0 under highlights of 200, 200 and 0 add up to 0.5 + 0.25 + 1 =
        // 1.75, so the result is about 0.58.
        sum += highlight > 0 ? static_cast<float>(surface >> shift & 0xFF) / highlight : 1;
    }
    // A surface that is brighter than its highlights would otherwise give more than 1, and a
    // smoothness above kSmoothest.
    return std::min(sum / 3, 1.f);
}

Err processIFCSpecularHighlightSelect(const EDMSelect& select, int& shininess) {
    // The type name is required as well as the number, because an exponent and a roughness are
    // both reals and only the name tells them apart.
    if (select.getPrimitiveType() != IFCDataPrimitiveType::Real || !select.hasTypes())
        return failWith(kNotImported, "IFC: Invalid select primitive type for IfcSpecularHighlightSelect");
    if (select.getSimpleType().compareNoCase("IfcSpecularExponent") != 0)
        return failWith(kNotImported, "IFC: Don't know how to deal with IfcSpecularRoughness, ignoring");
    const double exponent = select.asDouble();
    // Written as a negation so that NaN is refused together with negative numbers.
    if (!(exponent >= 0)) return kNotImported;
    // The limit comes before the cast, since converting a double that doesn't fit into an int is
    // undefined.
    shininess = static_cast<int>(std::min(exponent, 1e6));
    return 0;
}

// Colour and exponent are read independently: if one is missing or unreadable, its field stays
// unset and the other is still used. A factor of 0.25 gives a smoothness of 128 * 0.25 = 32, while
// a colour is compared with the surface colour.
void readHighlights(const IFCAnyHandle& rendering, MaterialAppearance& appearance) {
    IFCHandleOrValue specular;
    rendering.get("SpecularColour", specular);
    PackedColor color = appearance.color.value_or(0);
    float factor = 1;
    ColourOrFactor kind{};
    if (specular.hasValue() && processIFCColourOrFactor(specular, color, factor, kind) == 0)
        appearance.smoothness =
            kSmoothest * (kind == ColourOrFactor::Factor ? toRatio(factor)
                                                         : getRelativeBrightness(appearance.color.value_or(0), color));

    EDMSelect highlight;
    rendering.get("SpecularHighlight", highlight);
    int shininess = 0;
    if (highlight.getHasValue() && processIFCSpecularHighlightSelect(highlight, shininess) == 0)
        appearance.shininess = shininess;
}

Err processIFCSurfaceStyleShading(const IFCAnyHandle& shading, MaterialAppearance& appearance) {
    PackedColor color = 0;
    // Goes through a local variable, so that an unreadable colour leaves the appearance as the
    // previous element left it.
    if (Err err = processIFCColourRgb(shading.get("SurfaceColour"), color)) return err;
    appearance.color = color;
    // Without a value for the transparency, the style would share a material with a transparent one of the same name
    // and colour.
    appearance.transparency = 0;
    if (!shading.isType(IFCEntityType::IfcSurfaceStyleRendering)) return 0;
    EDMReal transparency;
    // IFC2x2 spells it "Transparancy".
    for (const char* name : {"Transparency", "Transparancy"}) shading.getIfExist(name, transparency);
    if (transparency.hasValue()) appearance.transparency = toRatio(transparency.value);
    readHighlights(shading, appearance);
    return 0;
}

}    // namespace

Err processIFCSurfaceStyle(const IFCAnyHandle& style, MaterialAppearance& appearance) {
    if (!style.hasValue()) return refuseWithoutValue(style, "IfcSurfaceStyle", kNoHandle);
    IFCHandleSet elements;
    style.get("Styles", elements);
    Err err = kNotImported;
    // One readable shading is enough for success. If there are several, a later one overwrites the
    // colour and transparency of an earlier one.
    for (const IFCAnyHandle& element : elements) {
        // Textures and lights aren't imported, but a colour beside them is.
        if (!element.isType(IFCEntityType::IfcSurfaceStyleShading))
            dbgWarn("Unknown type for IfcSurfaceStyleElement, ignoring.");
        else if (processIFCSurfaceStyleShading(element, appearance) == 0) err = 0;
    }
    return err;
}

// --- materials of the document ---------------------------------------------------------------------------------------

static Err findOrAddMaterial(const IFCAnyHandle& style, ImportSession& session, ElementId& material) {
    ImportStyles& styles = session.getStyles();
    material = styles.findStyle(style.stepId());
    if (material.isValid()) return 0;
    MaterialAppearance appearance;
    if (Err err = processIFCSurfaceStyle(style, appearance)) return err;
    // Keeps the style separate from an IfcMaterial of the same name without a colour.
    if (appearance.color) appearance.isColoured = true;
    const auto add = [&](const AString& name) { return findOrAddMaterial(name, appearance, session); };
    material = addOrShare(style, "IfcSurfaceStyle", styles.getUnnamedStylesForWrite().surfaceStyles, appearance, add);
    if (style.getString("Name").empty()) styles.setColourOnly(material);
    // Stored only after success, so a style that failed is tried again, and fails again, for the
    // next item that uses it.
    styles.setStyle(style.stepId(), material);
    return 0;
}

Err processIFCSurfaceStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target) {
    if (!style.hasValue()) return refuseWithoutValue(style, "IfcSurfaceStyle", kNoHandle);
    // Returns before the document is touched, so the target's node and styleId are ignored when
    // there is a material record.
    if (auto* const record = dynamic_cast<IFCImportMaterialData*>(target.record))
        return processIFCSurfaceStyle(style, record->appearance);
    ElementId material;
    if (Err err = findOrAddMaterial(style, session, material)) return err;
    if (target.styleId) *target.styleId = material;
    if (target.node)
        setGStyleAndMatIdForGNode(*target.node, {}, material, session.getStyles().getSymbolsStyledWith(material));
    return 0;
}
