/*
 * Reads how a surface looks from a style and puts it either into a material's record or into the
 * document as a material. The elements of a style are read one after another into the same
 * MaterialLook: first the colour, then, for a rendering, transparency and highlights, which may be
 * measured against that colour. For shapes the look then becomes a material, remembered under the
 * style's step id so that the next item with this style needn't read it again.
 */
#include "module/import/shapes/looks/SurfaceStyles.h"

#include <algorithm>
#include <cmath>

#include "host/base/Err.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/looks/Colours.h"
#include "module/import/shapes/looks/GNodeStyles.h"
#include "module/import/shapes/looks/ImportLooks.h"
#include "module/import/shapes/looks/MaterialTable.h"

namespace {

constexpr float kSmoothest = 128;

float toRatio(double value) { return value > 0 ? static_cast<float>(std::fmin(value, 1)) : 0; }    // 0 for NaN

// How dark the surface is compared with its highlights, on the average of red, green and blue.
float compareColors(PackedColor surface, PackedColor specular) {
    float sum = 0;
    for (int shift : {0, 8, 16}) {
        const float highlight = static_cast<float>(specular >> shift & 0xFF);
        // A channel without highlight counts as 1, which also avoids a division by zero. Surface
        // 0x404040 under highlight 0x808080 gives 64/128 in each channel, so the result is 0.5.
        sum += highlight > 0 ? static_cast<float>(surface >> shift & 0xFF) / highlight : 1;
    }
    // A surface brighter than its highlight would otherwise exceed 1.
    return std::min(sum / 3, 1.f);
}

Err processIFCSpecularHighlightSelect(const EDMSelect& select, int& shininess) {
    if (select.getPrimitiveType() != IFCDataPrimitiveType::Real || !select.hasTypes())
        return failWith(kNotImported, "IFC: Invalid select primitive type for IfcSpecularHighlightSelect");
    if (select.getSimpleType().compareNoCase("IfcSpecularExponent") != 0)
        return failWith(kNotImported, "IFC: Don't know how to deal with IfcSpecularRoughness, ignoring");
    const double exponent = select.asDouble();
    // Written this way round, the test also turns away NaN.
    if (!(exponent >= 0)) return kNotImported;
    // The cap comes before the cast, which is undefined for a double beyond the range of int.
    shininess = static_cast<int>(std::min(exponent, 1e6));
    return 0;
}

void readHighlights(const IFCAnyHandle& rendering, MaterialLook& look) {
    IFCHandleOrValue specular;
    rendering.get("SpecularColour", specular);
    PackedColor color = look.color.value_or(0);
    float factor = 1;
    ColourOrFactor kind{};
    // A factor of 0.25 gives a smoothness of 32. When the value can't be read the smoothness stays
    // as it was, and the exponent below is still tried.
    if (specular.hasValue() && processIFCColourOrFactor(specular, color, factor, kind) == 0)
        look.smoothness = kSmoothest * (kind == ColourOrFactor::Factor ? toRatio(factor)
                                                                       : compareColors(look.color.value_or(0), color));

    EDMSelect highlight;
    rendering.get("SpecularHighlight", highlight);
    int shininess = 0;
    if (highlight.getHasValue() && processIFCSpecularHighlightSelect(highlight, shininess) == 0)
        look.shininess = shininess;
}

Err processIFCSurfaceStyleShading(const IFCAnyHandle& shading, MaterialLook& look) {
    PackedColor color = 0;
    // Comes first, so that a shading without a readable colour fails before it has changed the
    // look.
    if (Err err = processIFCColourRgb(shading.get("SurfaceColour"), color)) return err;
    look.color = color;
    look.transparency = 0;    // another style of that name and colour may be transparent
    if (!shading.isType(IFCEntityType::IfcSurfaceStyleRendering)) return 0;
    EDMReal transparency;
    // IFC2x2 spells it "Transparancy".
    for (const char* name : {"Transparency", "Transparancy"}) shading.getIfExist(name, transparency);
    if (transparency.hasValue()) look.transparency = toRatio(transparency.value);
    readHighlights(shading, look);
    return 0;
}

}    // namespace

Err processIFCSurfaceStyle(const IFCAnyHandle& style, MaterialLook& look) {
    if (!style.hasValue()) return refuseWithoutValue(style, "IfcSurfaceStyle", kNoHandle);
    IFCHandleSet elements;
    style.get("Styles", elements);
    // Stays unless at least one shading can be read. With several, the colour of the last one read
    // wins.
    Err err = kNotImported;
    for (const IFCAnyHandle& element : elements) {
        // Textures and lights aren't imported, but a colour beside them is.
        if (!element.isType(IFCEntityType::IfcSurfaceStyleShading))
            dbgWarn("Unknown type for IfcSurfaceStyleElement, ignoring.");
        else if (processIFCSurfaceStyleShading(element, look) == 0) err = 0;
    }
    return err;
}

// --- materials of the document ---------------------------------------------------------------------------------------

static Err findOrAddMaterial(const IFCAnyHandle& style, ImportSession& session, ElementId& material) {
    ImportLooks& looks = session.getLooks();
    material = looks.findStyle(style.stepId());
    if (material.isValid()) return 0;
    MaterialLook look;
    if (Err err = processIFCSurfaceStyle(style, look)) return err;
    if (look.color) look.isColoured = true;    // an IfcMaterial of that name may have no colour
    const auto add = [&](const AString& name) { return findOrAddMaterial(name, look, session); };
    // A named style goes to findOrAddMaterial under its name; a nameless one only when no equal
    // look has a material yet, and then as, say, "IfcSurfaceStyle #42".
    material = addOrShare(style, "IfcSurfaceStyle", looks.getNamelessStylesForWrite().surfaces, look, add);
    if (style.getString("Name").empty()) looks.setMereColour(material);
    looks.setStyle(style.stepId(), material);
    return 0;
}

Err processIFCSurfaceStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target) {
    if (!style.hasValue()) return refuseWithoutValue(style, "IfcSurfaceStyle", kNoHandle);
    // The cast gives null for no record and for a record of another kind, and both go on to the
    // document. With a material's record, styleId and node stay untouched.
    if (auto* const record = dynamic_cast<IFCImportMaterialData*>(target.record))
        return processIFCSurfaceStyle(style, record->look);
    ElementId material;
    if (Err err = findOrAddMaterial(style, session, material)) return err;
    if (target.styleId) *target.styleId = material;
    if (target.node)
        setGStyleAndMatIdForGNode(*target.node, {}, material, session.getLooks().getSymbolsPaintedWith(material));
    return 0;
}
