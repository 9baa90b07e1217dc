#include "module/import/shapes/looks/LineStyles.h"

#include "EDMSelect.h"
#include "ImporterIFC.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/StyleSettings.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportResult.h"
#include "module/import/shapes/looks/Colours.h"
#include "module/import/shapes/looks/GNodeStyles.h"
#include "module/import/shapes/looks/LinePatterns.h"
#include "module/import/shapes/looks/MaterialData.h"
#include "module/import/shapes/looks/Pens.h"

namespace {

// What can't be read is warned of, and drawn as by default: thin, black and without gaps.
GStyle readGStyle(const IFCAnyHandle& style, ImporterIFC& importer) {
    GStyle look;
    if (const IFCAnyHandle font = style.get("CurveFont"); font.hasValue())
        (void)processIFCCurveFontOrScaledCurveFontSelect(font, importer, look.linePatternId);
    EDMSelect width;
    style.get("CurveWidth", width);
    if (width.getHasValue()) (void)getPenForSizeSelect(width, importer, look.pen);
    if (const IFCAnyHandle colour = style.get("CurveColour"); colour.hasValue()) (void)processIFCColour(colour, look.color);
    return look;
}

// The user's own lines of that name become those of the file.
ElementId addOrReplace(const AString& name, const GStyle& look, ImporterIFC& importer) {
    CategoryTableInterface& categories = *importer.getDocument()->getStyleSettingsForWrite()->getCategoryTableForWrite();
    ElementId lines = categories.findSubcategory(OST_Lines, name);
    if (!lines.isValid()) lines = categories.addCategory({.name = name, .parentId = OST_Lines});
    const GStyleElem* const present = categories.getGStyle(categories.getGStyleId(lines));
    if (present && present->get() == look) return present->getId();
    const ElementId changed = categories.setGStyle(lines, GStyleKind::Projection, look);
    if (importer.getImportInfoIFC().takeOver(changed) && present) importer.countUserWarning(AString::loadString(IDS_IFC_STYLE_CHANGED));
    return changed;
}

ElementId findOrAddGStyle(const IFCAnyHandle& style, ImporterIFC& importer) {
    ImportInfoIFC& info = importer.getImportInfoIFC();
    if (const ElementId known = info.findStyle(style.stepId()); known.isValid()) return known;
    const GStyle look = readGStyle(style, importer);
    const auto add = [&](const AString& name) { return addOrReplace(name, look, importer); };
    const ElementId made = addOrShare(style, "IfcCurveStyle", info.getNamelessStylesForWrite().lines, look, add);
    info.setStyle(style.stepId(), made);
    return made;
}

}  // namespace

Err processIFCCurveStyle(const IFCAnyHandle& style, ImporterIFC& importer, const StyledTarget& target) {
    if (!style.hasValue()) return refuseWithoutValue(style, "IfcCurveStyle", kNoHandle);
    if (IFCImportMaterialData* const material = target.record ? target.record->asIFCImportMaterialData() : nullptr) {
        const IFCAnyHandle colour = style.get("CurveColour");
        PackedColor color = 0;
        if (material->look.color || !colour.hasValue()) return 0;
        if (Err err = processIFCColour(colour, color)) return err;
        return material->look.color = color, 0;
    }
    const ElementId gStyle = findOrAddGStyle(style, importer);
    if (target.styleId) *target.styleId = gStyle;
    if (target.curves)
        for (GCurve& curve : *target.curves) setGStyleAndMatIdForGNode(curve, gStyle, {});
    if (target.node) setGStyleAndMatIdForGNode(*target.node, gStyle, {});
    return 0;
}
