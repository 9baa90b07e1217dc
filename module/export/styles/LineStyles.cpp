#include "module/export/session/ExportSession.h"
#include "IFCLabel.h"
#include "IFCValue.h"
#include "host/base/Diagnostics.h"
#include "host/base/Resources.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/StyleSettings.h"
#include "module/export/styles/ExportStyles.h"

// --- line patterns ---------------------------------------------------------------------------------------------------

// The file knows pairs of something visible and a gap.
static bool hasPairs(const LinePattern& pattern) {
    const std::vector<LineSeg>& segments = pattern.segments;
    if (segments.size() % 2 != 0) {
        dbgWarn("IFC: Expected even number of segments in LinePattern, ignoring.");
        return false;
    }
    for (std::size_t i = 0; i < segments.size(); i += 2) {
        if (segments[i].kind != LineSeg::Space && segments[i + 1].kind == LineSeg::Space) continue;
        dbgWarn("IFC: Bad LinePattern segment, ignoring.");
        return false;
    }
    return !segments.empty();
}

IFCAnyHandle ExportSession::getOrCreateContinuousCurveFont() {
    return styles_->continuousFont.findOrCreate(fileOwner_, 0,
                                                [&] { return fileOwner_.createDraughtingPreDefinedCurveFont("continuous"); });
}

IFCAnyHandle ExportSession::getOrCreateCurveFont(ElementId id, double scale) {
    const LinePattern* const pattern = getDocument().getStyleSettings()->getLinePatternTable()->get(id);
    if (!pattern || !hasPairs(*pattern)) return getOrCreateContinuousCurveFont();
    const double toFile = getLinearScale() * scale;
    std::vector<IFCAnyHandle> pairs;
    for (std::size_t i = 0; i < pattern->segments.size(); i += 2) {
        const LineSeg &visible = pattern->segments[i], &gap = pattern->segments[i + 1];
        pairs.push_back(fileOwner_.createCurveStyleFontPattern(visible.kind == LineSeg::Dash ? visible.length * toFile : 0,
                                                               gap.length * toFile));
    }
    return fileOwner_.createCurveStyleFont(pattern->name, pairs);
}

// --- line styles -----------------------------------------------------------------------------------------------------

static AString getStyleName(const AString& category, GStyleKind kind) {
    static int number = 0;    // of all styles that have no other name
    switch (kind) {
    case GStyleKind::Projection: return category;
    case GStyleKind::Cut: return AString::format("%s %s", category, AString::loadString(IDS_CUT_PATTERN));
    case GStyleKind::Numbered: break;
    }
    return AString::format("%s %d", category, ++number);
}

IFCAnyHandle ExportSession::getOrCreateGStyle(ElementId id, double scale) {
    return styles_->lines.findOrCreate(fileOwner_, {id, scale}, [&]() -> IFCAnyHandle {
        const CategoryTableInterface& categories = *getDocument().getStyleSettings()->getCategoryTable();
        const GStyleElem* const style = categories.getGStyle(id);
        const Category* const category = style ? categories.getCategory(style->getOwnerCategoryId()) : nullptr;
        if (!category) return {};
        return fileOwner_.createCurveStyle(getStyleName(category->name, style->getKind()),
                                           getOrCreateCurveFont(style->get().linePatternId, scale), {},
                                           createColour(fileOwner_, style->get().color));
    });
}
