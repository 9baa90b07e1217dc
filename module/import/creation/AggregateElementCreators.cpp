#include "module/import/creation/AggregateElementCreators.h"

#include "host/document/model/Groups.h"
#include "host/document/model/ProjectInfo.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/FamilyInstance.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/FamilyElementCreator.h"
#include "module/import/session/ReadingGuard.h"

AggregateElementCreator::~AggregateElementCreator() = default;
PlaceElementCreator::~PlaceElementCreator() = default;

static std::set<ElementId> createParts(ElementCreatorSet& set, ADocument& document,
                                       const std::vector<ElementCreatorId>& creators) {
    std::set<ElementId> parts;
    for (const ElementCreatorId part : creators)
        if (const ElementId element = set.getElementIdForCreator(document, part); element.isValid())
            parts.insert(element);
    return parts;
}

Err AggregateElementCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId) {
    // No building has as many wholes inside each other. This one comes later, without those around it.
    if (set.getDepth() > ReadingGuard::kMaxDepth) return 1;
    // Before the transaction: these stay when the aggregate doesn't.
    const std::set<ElementId> parts = createParts(set, document, parts_);
    if (parts.empty() && !mayBeEmpty()) return kNothingToCreate;    // the user hears of each part
    ElementId level = set.getStoreyForCreator(document, level_);
    if (!level.isValid() && !parts.empty()) level = document.getElement(*parts.begin())->findLevelId();

    Transaction transaction(document, "Put parts together");
    Element* const whole = holdTogether(set, document, parts);
    if (!whole) return 1;
    if (level.isValid()) whole->setAssocLevelId(level);
    transaction.commit();
    setElementId(whole->getId());
    return 0;
}

// --- curtain walls ---------------------------------------------------------------------------------------------------

// A group shows nothing by itself, so what it holds must be in the family, too. Bad files have parts in several groups.
static Err addToFamily(ADocument& document, ElementId family, ElementId part) {
    const Element* element = document.getElement(part);
    if (element && element->getOwnerFamilyId() == family) return 0;
    if (Err err = registerElementWithFamily(document, family, part)) return err;
    if (const auto* group = dynamic_cast<const Group*>(element))
        for (const ElementId member : group->getMemberIds())
            if (Err err = addToFamily(document, family, member)) return err;
    return 0;
}

Element* CurtainWallElementCreator::holdTogether(ElementCreatorSet& set, ADocument& document,
                                                 const std::set<ElementId>& parts) {
    Family& family =
        document.add(std::make_unique<Family>(set.getNames().takeFamilyName(getName(), getCreatorId()), OST_Walls));
    // The parts follow their level by themselves.
    family.setTraits({.isInPlace = true, .isElevationFixed = true});
    // Parts that it had already would go along.
    if (finishFamilyImplForIFC(document, family.getId(), {}, place_)) return nullptr;
    auto* const wall = document.getElementAs<FamilyInstance>(
        document.getElementAs<FamilySymbol>(family.getOwnerSymbolId())->getOwnerInstanceId());
    openings_.transform(place_.getInverse());
    if (addShapeToFamily(family, std::move(openings_), set.getSession())) return nullptr;
    for (const ElementId part : parts)
        if (addToFamily(document, family.getId(), part)) return nullptr;
    return wall;
}

// --- all others ------------------------------------------------------------------------------------------------------

Element* GroupElementCreator::holdTogether(ElementCreatorSet& set, ADocument& document,
                                           const std::set<ElementId>& parts) {
    Element& group = document.add(std::make_unique<Group>(parts, category_));
    auto* const frame = document.getElementAs<FamilyInstance>(set.getElementIdForCreator(document, frame_));
    return frame && frame->setHostId(group.getId()) ? nullptr : &group;
}

Err PlaceElementCreator::createInternal(ElementCreatorSet& set, ADocument& document, ElementCreatorId) {
    made_.merge(createParts(set, document, parts_));
    Element& place = document.add(std::make_unique<Group>(std::move(made_), OST_Site));
    ProjectInfo* const project = ProjectInfo::getProjectInfo(document);
    if (project && !address_.isEmpty()) project->setAddressOf(place.getId(), std::move(address_));
    setElementId(place.getId());
    return 0;
}
