/*
 * Finds the style of a wanted kind for an item and hands it to the matching converter. Callers
 * that have a representation item go through the session's lookup first, while callers that
 * already hold a styled item start with the search itself. The search goes from the styled item
 * through its assignments to their styles, guided by a table that pairs a kind with an entity type
 * and a function.
 */
#include "module/import/shapes/styles/StyledItems.h"

#include "host/base/Err.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/styles/FillStyles.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "module/import/shapes/styles/LineStyles.h"
#include "module/import/shapes/styles/SurfaceStyles.h"
#include "module/import/shapes/styles/TextStyles.h"

namespace {

using StyleConverter = Err (*)(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);

struct StyleRow {
    StyleKind kind;
    IFCEntityType style;
    StyleConverter convert;
};

// clang-format off
constexpr StyleRow kStyles[] = {
    // kind                style                            converter
    {StyleKind::Curve,    IFCEntityType::IfcCurveStyle,    &processIFCCurveStyle},
    {StyleKind::Surface,  IFCEntityType::IfcSurfaceStyle,  &processIFCSurfaceStyle},
    {StyleKind::FillArea, IFCEntityType::IfcFillAreaStyle, &processIFCFillAreaStyle},
    {StyleKind::Text,     IFCEntityType::IfcTextStyle,     &processIFCTextStyle},
};
// clang-format on

}    // namespace

void processIFCStyledByItem(const IFCAnyHandle& item, ImportSession& session, StyleKind kind,
                            const StyledTarget& target) {
    const IFCAnyHandle styledItem = session.getStyles().getStyledItem(item);
    if (styledItem.hasValue())
        (void)processIFCStyledItem(styledItem, session, kind, target);    // users have been warned
}

Err processIFCStyledItem(const IFCAnyHandle& styledItem, ImportSession& session, StyleKind kind,
                         const StyledTarget& target) {
    // A missing styled item is reported, but counts as success, just like an item that has no
    // style of this kind.
    if (!styledItem.hasValue()) {
        giveExpectedValueWarning(styledItem, kNoHandle);
        return 0;
    }
    // The search result is dereferenced unchecked, so a new StyleKind needs its row in kStyles
    // before anyone asks for it.
    const StyleRow& row = *std::ranges::find(kStyles, kind, &StyleRow::kind);
    IFCHandleSet assignments;
    styledItem.get("Styles", assignments);
    for (const IFCAnyHandle& assignment : assignments) {
        IFCHandleSet styles;
        assignment.get("Styles", styles);
        for (const IFCAnyHandle& style : styles) {
            if (!style.isType(row.style)) continue;
            const Err err = row.convert(style, session, target);
            if (err) session.getWarnings().warnNotShown(style);
            // The first match decides, even if its conversion failed: a second style of the same
            // type isn't tried.
            return err;
        }
    }
    return 0;
}
