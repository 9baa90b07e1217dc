/*
 * Creates annotation elements in the plan view of a storey. Texts and filled regions look up their
 * plan with findPlan, add one element to the document and record its id. A whole annotation first
 * turns its remaining graphics into a family instance, then asks the set for the elements of its
 * parts, and lets the first one that exists stand for the annotation. Names and GlobalIds are
 * passed on only after failed parts have been dropped.
 */
#include "module/import/creation/AnnotationElementCreators.h"

#include "host/base/Resources.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/StyleSettings.h"
#include "host/document/model/Transaction.h"
#include "host/elements/annotation/FilledRegion.h"
#include "host/elements/annotation/TextNote.h"
#include "host/elements/components/FamilyInstance.h"
#include "module/common/GlobalId.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/FamilyElementCreator.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"

PlanElementCreator::~PlanElementCreator() = default;
TextElementCreator::~TextElementCreator() = default;
FilledRegionElementCreator::~FilledRegionElementCreator() = default;
AnnotationElementCreator::~AnnotationElementCreator() = default;

// A level of -1 is no error here, because elements without a storey have none. Only a missing view
// makes the callers give up.
Err PlanElementCreator::findPlan(Plan& plan) const {
    plan.level = getSet().getStoreyForCreator(level_);
    plan.view = getSet().getPlanForCreator(level_).view;
    return plan.view.isValid() ? 0 : 1;
}

Err TextElementCreator::createInternal() {
    Plan plan;
    if (Err err = findPlan(plan)) return err;
    const ElementId type = text_.typeId.isValid() ? text_.typeId : getDocument().getDefaultTypeId(OST_TextNotes);
    // Covers the given type as well as the default. An id that isn't a text note type ends the
    // call before anything is added to the document.
    if (!getDocument().getElementAs<TextNoteAttributes>(type)) return 1;
    TextNote& note =
        getDocument().add(std::make_unique<TextNote>(plan.view, type, text_.text, text_.data, text_.align));
    note.setAssocLevelId(plan.level);
    setElementId(note.getId());
    return 0;
}

Err FilledRegionElementCreator::createInternal() {
    Plan plan;
    if (Err err = findPlan(plan)) return err;
    // Needs at least one face, which is why isValid turns down a null or empty area. Only the
    // first face is drawn.
    const Face& face = area_->faces().front();
    const GFilling filling =
        face.getFilling().value_or(GFilling{getDocument().getStyleSettings()->getSolidFillPatternId(), kNoColor});
    FilledRegion* const region = createFilledRegion(getDocument(), plan.view, filling.patternId, filling.color, face);
    if (!region) return 1;
    region->setAssocLevelId(plan.level);
    setElementId(region->getId());
    return 0;
}

// Creates a family whose origin is the middle of the graphics, as users expect when they place it again.
Err AnnotationElementCreator::createFamilyInstance(ElementId& instance) {
    Plan plan;
    if (Err err = findPlan(plan)) return err;
    GRep graphics;
    graphics.attachSubNodes(otherGraphics_.detachSubNodesInOrder());
    BBox box;
    if (Err err = graphics.getBBox(box)) return err;
    // The graphics move by -middle and the instance by +middle, so they stay where they were in
    // the file. If x runs from 10 to 14, the middle is 12, the family holds -2 to 2, and the
    // instance is placed at 12.
    const XYZ middle = (box.min + box.max) * 0.5;
    ProductShape shape;
    shape.graphics.attachSubNodes(graphics.detachSubNodesInOrder());
    shape.transform(Trf::translation(-middle));

    Transaction transaction(getDocument(), "Make an annotation");
    const AString name = getSet().getNames().takeFamilyName(
        getName().empty() ? AString::loadString(IDS_ANNOTATION) : getName(), getCreatorId());
    Family& family = getDocument().add(std::make_unique<Family>(name, OST_GenericAnnotation));
    if (Err err = addShapeToFamily(family, std::move(shape), getSet().getSession())) return err;
    FamilyInstance& placed =
        FamilyInstance::create(getDocument(), family.createSymbol(), Trf::translation(middle), plan.level);
    placed.setOwnerDBView(plan.view);
    // Reached only if the family got its shape, so an error above leaves the transaction
    // uncommitted and the instance id unset.
    transaction.commit();
    instance = placed.getId();
    return 0;
}

Err AnnotationElementCreator::createInternal() {
    std::vector<ElementId> createdParts;
    // The instance takes the first slot, ahead of parts_, so it represents the annotation if it
    // can be created. After a failure the slot holds an invalid id and counts as a failed part
    // below.
    if (otherGraphics_.numSubNodes() > 0 && createFamilyInstance(createdParts.emplace_back())) createdParts.back() = {};
    for (ElementCreatorId part : parts_) createdParts.push_back(getSet().getElementIdForCreator(part));

    // Invalid ids mark failed parts. From {5, -1, 7}, one is removed and 5 becomes the
    // annotation's element; the warning is given only if something is left.
    const std::size_t failed = std::erase(createdParts, ElementId());
    if (createdParts.empty()) return 1;
    if (failed > 0) getSet().getSession().getWarnings().addNumber(IDS_IFC_NOT_CREATED, getCreatorId());
    if (!getName().empty())
        for (const ElementId part : createdParts) getDocument().getElement(part)->setName(getName());
    setElementId(createdParts.front());
    if (getGlobalId().empty()) return 0;
    // An export combines lines, texts and regions with the same GlobalId into one annotation. A component is exported
    // as an annotation of its own. So if the first part is a component, the others need another GlobalId.
    const AString idOfOthers =
        getDocument().getElementAs<FamilyInstance>(createdParts.front()) ? deriveIFCGuid(getGlobalId()) : getGlobalId();
    for (std::size_t i = 1; i < createdParts.size(); ++i)
        if (Err err = getDocument().getElement(createdParts[i])->addParamAString(IFC_GUID, idOfOthers)) return err;
    return 0;
}
