#include "module/import/shapes/styles/FillStyles.h"

#include <cmath>
#include <numeric>

#include "IFCHandleOrValue.h"
#include "host/base/Err.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/StyleSettings.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/curves/Points.h"
#include "module/import/shapes/styles/Colours.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "module/import/shapes/styles/LinePatterns.h"
#include "module/import/shapes/styles/MaterialData.h"

namespace {

// All fill styles of an area combined.
struct AreaFilling {
    FillPattern pattern;
    PackedColor color = kNoColor;
};

class HatchReader {
public:
    // Lengths of the file are multiplied by `scale`.
    HatchReader(const IFCAnyHandle& hatching, ImportSession& session, double scale)
        : hatching_(hatching), session_(session),
          infoWithoutTransform_(session.getImportInfoIFC().getImportExportInfo()), scale_(scale) {}

    // Adds the lines of the hatch to the filling, and sets its colour. Fails, and changes nothing, if there are no
    // lines.
    Err processIFCFillAreaStyleHatching(AreaFilling& filling) {
        FillGrid grid;
        PackedColor color = filling.color;
        if (Err err = readLineAppearance(grid, color)) return err;
        if (Err err = processIFCHatchLineDistanceSelect()) return err;
        grid.angle = session_.getAngleScale() * hatching_.getReal("HatchLineAngle");
        if (!std::isfinite(grid.angle)) return kNotImported;
        for (const char* point : {"PointOfReferenceHatchLine", "PatternStart"}) addToOrigin(hatching_.get(point), grid);
        for (const XYZ& offset : offsets_)
            if (setOffset(offset, grid) == 0) grids_.push_back(correctDashLengths(grid));
        if (grids_.empty()) return kNotImported;
        filling.pattern.grids.insert(filling.pattern.grids.end(), grids_.begin(), grids_.end());
        filling.color = color;
        return 0;
    }

private:
    // Reads colour and dashes. The fill pattern has its own dashes, so the user's line patterns stay as they are.
    Err readLineAppearance(FillGrid& grid, PackedColor& color) {
        const IFCAnyHandle lineStyle = hatching_.get("HatchLineAppearance");
        if (!lineStyle.hasValue()) return refuseWithoutValue(hatching_, kSomeAttribute);
        if (const IFCAnyHandle colourEntity = lineStyle.get("CurveColour"); colourEntity.hasValue())
            (void)processIFCColour(colourEntity, color);    // on failure, warns developers and keeps the colour
        else if (color == kNoColor) color = 0;
        std::vector<LineSeg> segments;
        if (const IFCAnyHandle font = lineStyle.get("CurveFont"); font.hasValue())
            if (Err err = processIFCCurveStyleFontSelect(font, session_, scale_, segments)) return err;
        for (const LineSeg& segment : segments) grid.dashes.push_back(segment.length);
        return 0;
    }

    Err processIFCHatchLineDistanceSelect() {
        IFCHandleOrValue distance;
        hatching_.get("StartOfNextHatchLine", distance);
        if (const IFCAnyHandle& factor = distance.getHandle();
            factor.isType(IFCEntityType::IfcOneDirectionRepeatFactor)) {
            if (Err err = processIFCOneDirectionRepeatFactor(factor.get("RepeatFactor"))) return err;
            return factor.isType(IFCEntityType::IfcTwoDirectionRepeatFactor)
                       ? processIFCOneDirectionRepeatFactor(factor.get("SecondRepeatFactor"))
                       : 0;
        }
        const EDMSelect* const length = distance.getValue().hasValue() ? distance.getValue().getEDMVal() : nullptr;
        if (!length || length->getPrimitiveType() != IFCDataPrimitiveType::Real)
            return failWith(kNotImported, "IFC: Unknown type of IfcHatchLineDistanceSelect, ignoring.");
        offsets_.push_back({0, length->asDouble() * session_.getLengthScale(), 0});
        return 0;
    }

    // Reads the offset to the next line, and turns it from the axes of the area to those of the lines, as a grid needs
    // it.
    Err processIFCOneDirectionRepeatFactor(const IFCAnyHandle& vector) {
        XYZ offset;
        if (processIFCVector(vector, infoWithoutTransform_, offset)) return kNotImported;
        offset =
            Trf::rotation({0, 0, 1}, -session_.getAngleScale() * hatching_.getReal("HatchLineAngle")).vector(offset);
        offsets_.push_back(offset.y < 0 ? -offset : offset);
        return 0;
    }

    // Sets the offset between the lines. Fails if the lines would coincide.
    Err setOffset(const XYZ& offset, FillGrid& grid) const {
        auto& [shift, spacing] = grid.deltas;
        shift = offset.x * scale_, spacing = offset.y * scale_;
        if (std::isfinite(shift) && std::isfinite(spacing) && std::abs(spacing) >= kFinestPattern) return 0;
        dbgWarn(
            "IFC: IfcFillAreaStyleHatching #%d: hatch line delta %d is almost zero (%lf, %lf, %lf), ignoring hatch.",
            hatching_.stepId(), static_cast<int>(grids_.size()), shift, spacing, offset.z * scale_);
        return kNotImported;
    }

    // Corrects dashes in millimetres, which some programs write whatever the unit of the file is. These are hundreds of
    // times longer than the distance between the lines.
    FillGrid correctDashLengths(FillGrid grid) const {
        const double period = std::accumulate(grid.dashes.begin(), grid.dashes.end(), 0.);
        if (period > 200 * std::abs(grid.deltas[1]))
            for (double& dash : grid.dashes) dash *= 0.001 * kFeetPerMetre / session_.getLengthScale();
        return grid;
    }

    void addToOrigin(const IFCAnyHandle& point, FillGrid& grid) const {
        XYZ position;
        if (!point.hasValue() || processIFCCartesianPoint(point, infoWithoutTransform_, position)) return;
        grid.origin[0] += position.x * scale_, grid.origin[1] += position.y * scale_;
    }

    const IFCAnyHandle& hatching_;
    ImportSession& session_;
    ItfImportInfo infoWithoutTransform_;    // a hatch doesn't turn with the product that is being read
    const double scale_;
    std::vector<XYZ> offsets_;
    std::vector<FillGrid> grids_;
};

bool hasHatching(const IFCHandleSet& styles) {
    return std::ranges::any_of(styles,
                               [](const IFCAnyHandle& s) { return s.isType(IFCEntityType::IfcFillAreaStyleHatching); });
}

Err processIFCFillStyleSelect(const IFCAnyHandle& style, ImportSession& session, double scale, AreaFilling& filling) {
    if (style.isType(IFCEntityType::IfcFillAreaStyleHatching))
        return HatchReader(style, session, scale).processIFCFillAreaStyleHatching(filling);
    if (style.isType(IFCEntityType::IfcColourRgb) || style.isType(IFCEntityType::IfcPreDefinedColour))
        return processIFCColour(style, filling.color);
    return failWith(kUnsupported, "IFC: Unknown type of IfcFillStyleSelect, ignoring.");
}

Err readFilling(const IFCAnyHandle& style, ImportSession& session, bool isOfMaterial, AreaFilling& filling) {
    IFCHandleSet styles;
    style.get("FillStyles", styles);
    const bool isModelPattern = hasHatching(styles) && !isOfMaterial;
    Err result = kNotImported;
    for (const IFCAnyHandle& part : styles)
        if (processIFCFillStyleSelect(part, session, isModelPattern ? 1 : getPaperScale(session), filling))
            session.getWarnings().warnNotShown(style);
        else result = 0;
    const bool hasLines = !filling.pattern.grids.empty();
    filling.pattern.target = isModelPattern && hasLines ? FillPatternTarget::Model : FillPatternTarget::Drafting;
    return result;
}

// Returns the document's pattern with this name and appearance, or adds it if there is none.
ElementId findOrAddPattern(const FillPattern& pattern, ImportSession& session) {
    FillPatternTableInterface& patterns =
        *session.getDocument()->getStyleSettingsForWrite()->getFillPatternTableForWrite();
    std::map<FillPattern, ElementId>& patternIds = session.getStyles().getFillPatternsForWrite();
    if (patternIds.empty())
        for (ElementId id : patterns.getIds()) patternIds.emplace(*patterns.get(id), id);
    ElementId& patternId = patternIds[pattern];
    if (!patternId.isValid()) patternId = patterns.add(pattern);
    return patternId;
}

ElementId findOrAddPattern(const FillPattern& appearance, const IFCAnyHandle& style, ImportSession& session) {
    if (appearance.grids.empty() && style.getString("Name").empty())
        return session.getDocument()->getStyleSettingsForWrite()->getSolidFillPatternId();
    const auto add = [&](const AString& name) {
        return findOrAddPattern(FillPattern{name, appearance.target, appearance.grids}, session);
    };
    return addOrShare(style, "IfcFillAreaStyle", session.getStyles().getUnnamedStylesForWrite().fillPatterns,
                      appearance, add);
}

Err makeFilling(const IFCAnyHandle& style, ImportSession& session, bool isOfMaterial, GFilling& filling) {
    AreaFilling areaFilling;
    if (Err err = readFilling(style, session, isOfMaterial, areaFilling)) return err;
    filling = {findOrAddPattern(areaFilling.pattern, style, session), areaFilling.color};
    return 0;
}

Err findOrMakeFilling(const IFCAnyHandle& style, ImportSession& session, GFilling& filling) {
    ImportStyles& styles = session.getStyles();
    filling = {styles.findStyle(style.stepId()), static_cast<PackedColor>(styles.getColorForStyle(style.stepId()))};
    if (filling.patternId.isValid()) return 0;
    if (Err err = makeFilling(style, session, false, filling)) return err;
    styles.setStyle(style.stepId(), filling.patternId);
    if (filling.color != kNoColor) styles.setColorForStyle(style.stepId(), filling.color);
    return 0;
}

}    // namespace

Err processIFCFillAreaStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target) {
    if (!style.hasValue()) return refuseWithoutValue(style, "IfcFillAreaStyle", kNoHandle);
    GFilling filling;
    if (auto* const material = dynamic_cast<IFCImportMaterialData*>(target.record)) {
        if (Err err = makeFilling(style, session, true, filling)) return err;
        material->appearance.cutPattern = filling.patternId;
        material->appearance.cutPatternColor = filling.color;
        return 0;
    }
    if (Err err = findOrMakeFilling(style, session, filling)) return err;
    if (target.styleId) *target.styleId = filling.patternId;
    if (target.face) target.face->getFillingForWrite() = filling;
    return 0;
}
