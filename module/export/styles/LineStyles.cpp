#include "IFCLabel.h"
#include "IFCValue.h"
#include "host/base/Diagnostics.h"
#include "host/base/Numbers.h"
#include "host/base/Resources.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/StyleSettings.h"
#include "module/common/PredefinedLinePatterns.h"
#include "module/export/session/ExportSession.h"
#include "module/export/session/ExportStyles.h"
#include "module/export/styles/StyleParts.h"

// --- line patterns ---------------------------------------------------------------------------------------------------

// Returns whether the pattern consists of pairs of a visible segment and a gap, as IFC requires.
static bool hasDashGapPairs(const LinePattern& pattern) {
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

// Creates an IfcCurveStyleFont. Dashes that touch are merged, because IFC has no gaps of length 0.
IFCAnyHandle createDashedCurveFont(IFCFileOwner& file, const IFCLabel& name, const std::vector<double>& lengths,
                                   double scale) {
    std::vector<std::pair<double, double>> dashesAndGaps;
    double dash = 0;
    for (std::size_t i = 0; i + 1 < lengths.size(); i += 2) {
        dash += lengths[i];
        if (lengths[i + 1] > 0) dashesAndGaps.emplace_back(std::exchange(dash, 0), lengths[i + 1]);
    }
    if (dashesAndGaps.empty()) return {};
    dashesAndGaps[0].first += dash;    // the pattern repeats, so a dash at its end continues in the first one
    std::vector<IFCAnyHandle> patterns;
    for (const auto& [visible, gap] : dashesAndGaps)
        patterns.push_back(file.createCurveStyleFontPattern(roundMeasure(visible * scale), roundMeasure(gap * scale)));
    return file.createCurveStyleFont(name, patterns);
}

IFCAnyHandle ExportSession::getOrCreateContinuousCurveFont() {
    return styles_->continuousCurveFont.findOrCreate(
        fileOwner_, 0, [&] { return fileOwner_.createDraughtingPreDefinedCurveFont("continuous"); });
}

// Returns the shared continuous font if the pattern is missing or has no gaps, or if IFC can't represent it.
IFCAnyHandle ExportSession::createCurveFont(ElementId id) {
    const LinePattern* const pattern = getDocument().getStyleSettings()->getLinePatternTable()->get(id);
    if (!pattern || !hasDashGapPairs(*pattern)) return getOrCreateContinuousCurveFont();
    if (pattern->segments == getPredefinedPatternSegments(pattern->name))
        return fileOwner_.createDraughtingPreDefinedCurveFont(pattern->name.toLower());
    std::vector<double> lengths;
    for (const LineSeg& segment : pattern->segments)
        lengths.push_back(segment.kind == LineSeg::Dot ? 0 : segment.length);
    const IFCAnyHandle font =
        createDashedCurveFont(fileOwner_, pattern->name, lengths, getLinearScale() * kDefaultScaleDenominator);
    return font.hasValue() ? font : getOrCreateContinuousCurveFont();
}

// --- line styles -----------------------------------------------------------------------------------------------------

static AString makeStyleName(const AString& category, GStyleKind kind, int& lastNumber) {
    switch (kind) {
        case GStyleKind::Projection: return category;
        case GStyleKind::Cut: return AString::format("%s %s", category, AString::loadString(IDS_CUT_PATTERN));
        case GStyleKind::Other: break;
    }
    return AString::format("%s %d", category, ++lastNumber);
}

IFCAnyHandle ExportSession::getOrCreateGStyle(ElementId id) {
    return styles_->lineStyles.findOrCreate(fileOwner_, id, [&]() -> IFCAnyHandle {
        const CategoryTableInterface& categories = *getDocument().getStyleSettings()->getCategoryTable();
        const GStyleElem* const style = categories.getGStyle(id);
        const Category* const category = style ? categories.getCategory(style->getOwnerCategoryId()) : nullptr;
        if (!category) return {};
        // Pen 1 stands for lines without a width of their own.
        const int pen = style->get().pen;
        const double width = getDocument().getStyleSettings()->getPenWidthTable()->getDraftPen(pen) * getLinearScale();
        IFCValue curveWidth;
        if (pen > 1 && width > 0) curveWidth = IFCValue::createAsPositiveLengthMeasure(roundMeasure(width));
        return fileOwner_.createCurveStyle(
            makeStyleName(category->name, style->getKind(), styles_->lastLineStyleNumber),
            createCurveFont(style->get().linePatternId), curveWidth, createColour(fileOwner_, style->get().color));
    });
}
