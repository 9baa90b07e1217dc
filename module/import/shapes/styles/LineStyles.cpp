#include "module/import/shapes/styles/LineStyles.h"

#include "EDMSelect.h"
#include "host/base/Err.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/StyleSettings.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/styles/Colours.h"
#include "module/import/shapes/styles/GNodeStyles.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "module/import/shapes/styles/LinePatterns.h"
#include "module/import/shapes/styles/MaterialData.h"
#include "module/import/shapes/styles/Pens.h"

namespace {

// Reads a line style. Values that can't be read keep their defaults: thin, black and continuous.
GStyle readGStyle(const IFCAnyHandle& style, ImportSession& session) {
    GStyle appearance;
    if (const IFCAnyHandle font = style.get("CurveFont"); font.hasValue())
        (void)processIFCCurveFontOrScaledCurveFontSelect(font, session, appearance.linePatternId);
    EDMSelect width;
    style.get("CurveWidth", width);
    if (width.getHasValue()) (void)getPenForSizeSelect(width, session, appearance.pen);
    if (const IFCAnyHandle colourEntity = style.get("CurveColour"); colourEntity.hasValue())
        (void)processIFCColour(colourEntity, appearance.color);
    return appearance;
}

// Finds or adds a line style with this name and appearance. In a new project, it replaces an existing style of that
// name. If the file has several styles of that name, or if the project isn't new, a number is appended to the name
// instead.
ElementId addOrReplace(const AString& wantedName, const GStyle& appearance, ImportSession& session) {
    CategoryTableInterface& categories = *session.getDocument()->getStyleSettingsForWrite()->getCategoryTableForWrite();
    AString name = wantedName;
    ElementId subcategory = categories.findSubcategory(OST_Lines, name);
    const GStyleElem* existing = nullptr;
    for (int number = 2; subcategory.isValid(); ++number) {
        existing = categories.getGStyle(categories.getGStyleId(subcategory));
        if (existing && existing->get() == appearance) {
            (void)session.getStyles().markAsFromFile(existing->getId());
            return existing->getId();
        }
        if (!existing ||
            (session.getRole() == ImportRole::NewProject && !session.getStyles().isFromFile(existing->getId())))
            break;
        name = AString::format("%s %d", wantedName, number);
        subcategory = categories.findSubcategory(OST_Lines, name);
        existing = nullptr;
    }
    if (!subcategory.isValid()) subcategory = categories.addCategory({.name = name, .parentId = OST_Lines});
    const ElementId gStyleId = categories.setGStyle(subcategory, GStyleKind::Projection, appearance);
    if (session.getStyles().markAsFromFile(gStyleId) && existing) session.getWarnings().count(IDS_IFC_STYLE_CHANGED);
    return gStyleId;
}

ElementId findOrAddGStyle(const IFCAnyHandle& style, ImportSession& session) {
    ImportStyles& styles = session.getStyles();
    if (const ElementId known = styles.findStyle(style.stepId()); known.isValid()) return known;
    const GStyle appearance = readGStyle(style, session);
    const auto add = [&](const AString& name) { return addOrReplace(name, appearance, session); };
    const ElementId made =
        addOrShare(style, "IfcCurveStyle", styles.getUnnamedStylesForWrite().lineStyles, appearance, add);
    styles.setStyle(style.stepId(), made);
    return made;
}

}    // namespace

Err processIFCCurveStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target) {
    if (!style.hasValue()) return refuseWithoutValue(style, "IfcCurveStyle", kNoHandle);
    if (auto* const material = dynamic_cast<IFCImportMaterialData*>(target.record)) {
        const IFCAnyHandle colourEntity = style.get("CurveColour");
        PackedColor color = 0;
        if (material->appearance.color || !colourEntity.hasValue()) return 0;
        if (Err err = processIFCColour(colourEntity, color)) return err;
        material->appearance.color = color;
        return 0;
    }
    const ElementId gStyle = findOrAddGStyle(style, session);
    if (target.styleId) *target.styleId = gStyle;
    if (target.curves)
        for (GCurve& curve : *target.curves) setGStyleAndMatIdForGNode(curve, gStyle, {});
    if (target.node)
        setGStyleAndMatIdForGNode(*target.node, gStyle, {}, session.getStyles().getSymbolsStyledWith(gStyle));
    return 0;
}
