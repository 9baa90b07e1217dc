/*
 * Creates the additional element that stands for a product made of parts.
 * AssemblyElementCreator::createInternal obtains the elements of the parts, finds a level, and
 * calls createAssembly inside a transaction; the derived classes decide there whether the result
 * is an in-place family or a group. Sites and buildings skip this path and always become a group,
 * even without parts. The order matters: parts come first, since both kinds of assembly are built
 * from the ids of existing elements.
 */
#include "module/import/creation/AssemblyElementCreators.h"

#include "host/document/model/Groups.h"
#include "host/document/model/ProjectInfo.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/FamilyInstance.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/FamilyElementCreator.h"
#include "module/import/session/ReadingGuard.h"

AssemblyElementCreator::~AssemblyElementCreator() = default;
SpatialGroupElementCreator::~SpatialGroupElementCreator() = default;

// Asks the set for the element of each creator and leaves out those that have none. As the result
// is a std::set, a part that is listed twice, or two creators sharing one element, count once.
static std::set<ElementId> createParts(ElementCreatorSet& set, const std::vector<ElementCreatorId>& creators) {
    std::set<ElementId> parts;
    for (const ElementCreatorId part : creators)
        if (const ElementId element = set.getElementIdForCreator(part); element.isValid()) parts.insert(element);
    return parts;
}

Err AssemblyElementCreator::createInternal() {
    // No building nests assemblies this deeply. The inner ones are created later, but don't become parts of the outer
    // ones.
    if (getSet().getDepth() > ReadingGuard::kMaxDepth) return 1;
    // The parts are created before the transaction, so that they remain if the assembly fails.
    const std::set<ElementId> parts = createParts(getSet(), parts_);
    if (parts.empty() && !mayBeEmpty()) return kNothingToCreate;    // the user is warned about parts that failed
    ElementId level = getSet().getStoreyForCreator(level_);
    // Without a storey, the first part in the order of the set supplies the level. An empty
    // assembly has no such part and may stay without a level.
    if (!level.isValid() && !parts.empty()) level = getDocument().getElement(*parts.begin())->findLevelId();

    Transaction transaction(getDocument(), "Create an assembly");
    Element* const assembly = createAssembly(parts);
    // Leaves before the commit, so a half-built assembly isn't kept.
    if (!assembly) return 1;
    if (level.isValid()) assembly->setAssocLevelId(level);
    transaction.commit();
    setElementId(assembly->getId());
    return 0;
}

// --- curtain walls ---------------------------------------------------------------------------------------------------

// Adds a part to the family and, if it is a group, also its members, because a group has no graphics of its own. In
// invalid files, groups may share parts.
static Err addToFamily(ADocument& document, ElementId family, ElementId part) {
    const Element* element = document.getElement(part);
    // Ends the recursion for groups that share members or contain each other. If A contains B and
    // B contains A, both are registered once, and the second visit to A returns here. This works
    // only because a group is registered before its members are visited.
    if (element && element->getOwnerFamilyId() == family) return 0;
    if (Err err = registerElementWithFamily(document, family, part)) return err;
    if (const auto* group = dynamic_cast<const Group*>(element))
        for (const ElementId member : group->getMemberIds())
            if (Err err = addToFamily(document, family, member)) return err;
    return 0;
}

Element* CurtainWallElementCreator::createAssembly(const std::set<ElementId>& parts) {
    ADocument& document = getDocument();
    Family& family = document.add(
        std::make_unique<Family>(getSet().getNames().takeFamilyName(getName(), getCreatorId()), OST_Walls));
    family.setTraits({.isInPlace = true, .isAssembly = true});
    if (finishFamilyImplForIFC(document, family.getId(), {}, placement_)) return nullptr;
    // Must follow finishFamilyImplForIFC, because the wall is found through the family's owner
    // symbol and that symbol's owner instance.
    auto* const wall = document.getElementAs<FamilyInstance>(
        document.getElementAs<FamilySymbol>(family.getOwnerSymbolId())->getOwnerInstanceId());
    // Converts the openings from model coordinates to those of the wall. If the placement shifts
    // by 10 along x, an opening at 12 ends up at 2.
    openings_.transform(placement_.getInverse());
    if (addShapeToFamily(family, std::move(openings_), getSet().getSession())) return nullptr;
    for (const ElementId part : parts)
        if (addToFamily(document, family.getId(), part)) return nullptr;
    return wall;
}

// --- groups ----------------------------------------------------------------------------------------------------------

Element* GroupElementCreator::createAssembly(const std::set<ElementId>& parts) {
    Element& group = getDocument().add(std::make_unique<Group>(parts, category_));
    // The component is hosted by the group, so the group must exist first. A nonzero result of
    // setHostId fails the whole assembly; having no component of its own doesn't.
    auto* const ownComponent = getSet().getElementForCreator<FamilyInstance>(ownComponent_);
    return ownComponent && ownComponent->setHostId(group.getId()) ? nullptr : &group;
}

Err SpatialGroupElementCreator::createInternal() {
    // Elements given directly by id and those of creators end up in one set, without duplicates.
    // The set is then moved into the group, so elements_ can't be used afterwards.
    elements_.merge(createParts(getSet(), parts_));
    Element& group = getDocument().add(std::make_unique<Group>(std::move(elements_), OST_Site));
    ProjectInfo* const project = ProjectInfo::getProjectInfo(getDocument());
    if (project && !address_.isEmpty()) project->setAddressOf(group.getId(), std::move(address_));
    setElementId(group.getId());
    return 0;
}
