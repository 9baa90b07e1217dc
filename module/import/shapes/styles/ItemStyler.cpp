#include "module/import/shapes/styles/ItemStyler.h"

#include "host/document/display/GGroup.h"
#include "module/common/EntityRows.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/solids/ExtrusionData.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "module/import/shapes/styles/StyledItems.h"

namespace {

// clang-format off
// The first matching row applies. Nothing is set for fill areas and texts, because the functions that read them apply
// their styles.
constexpr struct { IFCEntityType type; bool getsMaterial, getsLineStyle; } kItemKinds[] = {
    // kind                                          material line style
    {IFCEntityType::IfcAnnotationFillArea,           false,   false},
    {IFCEntityType::IfcTextLiteral,                  false,   false},
    {IFCEntityType::IfcCurve,                        false,   true},
    {IFCEntityType::IfcGeometricRepresentationItem,  true,    true},
    {IFCEntityType::IfcMappedItem,                   true,    true},
};
// clang-format on

}    // namespace

static std::size_t countSolids(const ShapeTarget& target) {
    const auto* const solids = dynamic_cast<IFCImportManyExtrusionData*>(target.record);
    return solids ? solids->getAllExtrusions().size() : 0;
}

static IFCImportCurveFillTextData* asDrawing(const ShapeTarget& target) {
    return dynamic_cast<IFCImportCurveFillTextData*>(target.record);
}

static std::size_t countCurves(const ShapeTarget& target) {
    return asDrawing(target) ? asDrawing(target)->curves.size() : 0;
}

ItemStyler::ItemStyler(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target)
    : item_(item), session_(session), target_(target), initialSolidCount_(countSolids(target)),
      initialCurveCount_(countCurves(target)) {}

// Gives the item its material. If the style can't be read, the user is warned and the item keeps its appearance.
void ItemStyler::applyMaterial(const IFCAnyHandle& styledItem) const {
    GGroup* const group = target_.group && target_.group->numSubNodes() > 0 ? target_.group : nullptr;
    const std::size_t solidCount = countSolids(target_);
    if (!group && solidCount == initialSolidCount_) return;
    ElementId material;
    (void)processIFCStyledItem(styledItem, session_, StyleKind::Surface, {.node = group, .styleId = &material});
    for (std::size_t i = initialSolidCount_; i < solidCount; ++i) {
        IFCImportExtrusionData& solid =
            static_cast<IFCImportManyExtrusionData*>(target_.record)->getAllExtrusionsForWrite()[i];
        if (!solid.getMatId().isValid()) solid.setMatId(material);
    }
}

void ItemStyler::applyLineStyle(const IFCAnyHandle& styledItem) const {
    const auto apply = [&](const StyledTarget& target) {
        (void)processIFCStyledItem(styledItem, session_, StyleKind::Curve, target);
    };
    if (target_.group && target_.group->numSubNodes() > 0) apply({.node = target_.group});
    if (IFCImportCurveFillTextData* const drawing = asDrawing(target_))
        for (std::size_t i = initialCurveCount_; i < drawing->curves.size(); ++i)
            apply({.curves = &drawing->curves[i]});
}

void ItemStyler::apply() const {
    const IFCAnyHandle styledItem = session_.getStyles().getStyledItem(item_);
    const auto* const kind = findRow(kItemKinds, item_);
    if (!styledItem.hasValue() || !kind) return;
    if (kind->getsMaterial) applyMaterial(styledItem);
    if (kind->getsLineStyle) applyLineStyle(styledItem);
}
