// Adds solids, openings, texts, curves, controls and subcategories to families. A solid can also become a new family.
// On failure, nothing is created.
#include "KIVDataAPI.h"
#include "host/elements/annotation/ControlIcon.h"
#include "host/elements/annotation/ModelText.h"
#include "host/elements/annotation/SymbolicCurve.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/Sketch.h"
#include "module/families/AddToFamily.h"
#include "module/import/creation/families/ImportSymbols.h"
#include "module/import/shapes/profiles/LoopOrientation.h"

namespace {

FamElemVisibility visibleInPlans() {
    FamElemVisibility visibility(false);
    for (const auto plan : {FamElemVisibility::Plan, FamElemVisibility::CeilingPlan}) visibility.set(plan, true);
    return visibility;
}

Err drawOn(Sketch& sketch, CurveLoop loop) {
    Plane loopPlane;
    if (loop.getPlane(loopPlane)) return kBadInput;
    splitFullCircleLoop(loop);
    for (const GCurve& curve : std::as_const(loop)) {
        const std::unique_ptr<GCurve> projected = projectCurveOnToPlane(curve, sketch.getPlane());
        if (!projected || !sketch.addCurve(*projected)) return kBadInput;
    }
    return checkSketch(&sketch);
}

}    // namespace

Err KIVDataAPI::createBRepFamily(const ZUDFamilyCreationParameters& parameters, ZUDFamilyOutput& made) {
    if (!parameters.document || !parameters.geometry || parameters.geometry->isEmpty()) return kBadInput;
    const auto* family = parameters.document->getElementAs<Family>(made.family);
    if (!::canPerformFamilyOperation(family, FamilyOperationType::AddSolid)) return kFamilyIsLocked;
    auto graphics = std::make_unique<GRep>();
    graphics->attachSubNode(parameters.geometry->copy());
    return createImportSymbolWithFamily(
        *parameters.document, {parameters.name, parameters.category, parameters.isInPlace}, std::move(graphics), made);
}

Err KIVDataAPI::createOpening(ADocument* document, ElementId host, ElementId sketchPlane, const CurveLoop& loop,
                              ElementId* made) {
    if (Err err = checkEditedFamily(document, FamilyOperationType::AddSolid)) return err;
    if (!document->getElementAs<HostObj>(host)) return kBadInput;
    Transaction transaction(*document, "Make an opening");
    Sketch* sketch = createSketchOnPlane(*document, sketchPlane);
    if (!sketch) return kFamilyUnchanged;
    if (Err err = drawOn(*sketch, loop)) return err;
    const Opening* opening = Opening::create(*document, sketch->getId(), host);
    if (!opening) return kFamilyUnchanged;
    transaction.commit();
    if (made) *made = opening->getId();
    return 0;
}

Err KIVDataAPI::createNewModelText(ADocument* document, double height, const AString& text, ElementId textType,
                                   const XYZ& position, ElementId sketchPlane, int textAlign, ElementId* made) {
    if (text.empty() || !sketchPlane.isValid() || !(height > 0) || !vecIsFinite(position * height)) return kBadInput;
    return addToEditedFamily(document, {FamilyOperationType::AddModelText}, made, [&](const Element*& added) -> Err {
        if (document->getElementAs<SketchPlane>(sketchPlane))
            added = &document->add(
                std::make_unique<Text3dElem>(sketchPlane, textType, ModelTextData{text, height, position, textAlign}));
        return 0;
    });
}

Err KIVDataAPI::createSymbolicCurve(ADocument* document, const GCurve& curve, ElementId viewOrSketchPlane,
                                    ElementId* made) {
    return addToEditedFamily(document, {FamilyOperationType::AddSymbolicCurve, visibleInPlans()}, made,
                             [&](const Element*& added) -> Err {
                                 added = newSymbolicCurve(*document, viewOrSketchPlane, curve);
                                 return 0;
                             });
}

Err KIVDataAPI::createNewControl(ADocument* document, ElementId view, ControlIconType type, const XYZ& position,
                                 ElementId* made) {
    if (!vecIsFinite(position)) return kBadInput;
    return addToEditedFamily(document, {FamilyOperationType::AddControl}, made, [&](const Element*& added) -> Err {
        if (document->getElementAs<DBView>(view))
            added = &document->add(std::make_unique<ControlIconElem>(view, type, position));
        return 0;
    });
}

Err KIVDataAPI::createSubcategory(ADocument* document, ElementId parent, const AString& name, ElementId* made) {
    if (!document || name.empty()) return kBadInput;
    CategoryTableInterface& categories = *document->getStyleSettingsForWrite()->getCategoryTableForWrite();
    const Category* const parentCategory = categories.getCategory(parent);
    if (!parentCategory) return kBadInput;
    if (categories.findSubcategory(parent, name).isValid()) return kNameIsTaken;
    const bool hasCutStyle = parentCategory->hasCutStyle;
    const ElementId subcategory = categories.addCategory(
        {.name = name, .parentId = parent, .type = parentCategory->type, .hasCutStyle = hasCutStyle});
    categories.getOrCreateGStyleId(subcategory);
    if (hasCutStyle) categories.getOrCreateGStyleId(subcategory, GStyleKind::Cut);
    if (made) *made = subcategory;
    return 0;
}
