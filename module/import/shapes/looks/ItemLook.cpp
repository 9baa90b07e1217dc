#include "module/import/shapes/looks/ItemLook.h"

#include "host/document/display/GGroup.h"
#include "module/common/EntityRows.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/looks/ImportLooks.h"
#include "module/import/shapes/looks/StyledItems.h"
#include "module/import/shapes/solids/ExtrusionData.h"

namespace {

// The first row that fits decides.
constexpr struct { IFCEntityType type; bool hasSurface, hasLines; } kItemKinds[] = {
    // kind                                          surface  lines
    {IFCEntityType::IfcAnnotationFillArea,           false,   false},    // these see to it themselves
    {IFCEntityType::IfcTextLiteral,                  false,   false},
    {IFCEntityType::IfcCurve,                        false,   true},
    {IFCEntityType::IfcGeometricRepresentationItem,  true,    true},
    {IFCEntityType::IfcMappedItem,                   true,    true},
};

}  // namespace

static std::size_t countRecords(const ShapeTarget& target) {
    IFCImportManyExtrusionData* const many = asManyExtrusionData(target.record);
    return many ? many->getAllExtrusions().size() : 0;
}

static IFCImportCurveFillTextData* asDrawing(const ShapeTarget& target) {
    return target.record ? target.record->asIFCImportCurveFillTextData() : nullptr;
}

static std::size_t countCurves(const ShapeTarget& target) { return asDrawing(target) ? asDrawing(target)->curves.size() : 0; }

ItemLook::ItemLook(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target)
    : item_(item), session_(session), target_(target), solidsBefore_(countRecords(target)), curvesBefore_(countCurves(target)) {}

// Users are told of styles that can't be read, and the item keeps the look that it has.
void ItemLook::paint(const IFCAnyHandle& styledItem) const {
    const auto apply = [&](const StyledTarget& target) { (void)processIFCStyledItem(styledItem, session_, StyleKind::Surface, target); };
    if (target_.group && target_.group->numSubNodes() > 0) apply({.node = target_.group});
    if (IFCImportManyExtrusionData* const many = asManyExtrusionData(target_.record)) {
        for (std::size_t i = solidsBefore_; i < many->getAllExtrusions().size(); ++i) apply({.record = &many->getAllExtrusionsForWrite()[i]});
    } else if (IFCImportExtrusionData* const solid = asExtrusionData(target_.record)) {
        apply({.record = solid});
    }
}

void ItemLook::drawLines(const IFCAnyHandle& styledItem) const {
    const auto apply = [&](const StyledTarget& target) { (void)processIFCStyledItem(styledItem, session_, StyleKind::Curve, target); };
    if (target_.group && target_.group->numSubNodes() > 0) apply({.node = target_.group});
    if (IFCImportCurveFillTextData* const drawing = asDrawing(target_))
        for (std::size_t i = curvesBefore_; i < drawing->curves.size(); ++i) apply({.curves = &drawing->curves[i]});
}

void ItemLook::apply() const {
    const IFCAnyHandle styledItem = session_.getLooks().getStyledItem(item_);
    const auto* const kind = findRow(kItemKinds, item_);
    if (!styledItem.hasValue() || !kind) return;
    if (kind->hasSurface) paint(styledItem);
    if (kind->hasLines) drawLines(styledItem);
}
