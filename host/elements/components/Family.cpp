#include "host/elements/components/Family.h"

#include <algorithm>

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/BodyOpenings.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/components/NewFamily.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/Sketch.h"

Family::~Family() = default;
FamilySymbol::~FamilySymbol() = default;

Family::Family(const AString& name, ElementId category) {
    setName(name);
    setCategoryId(category);
}

void Family::setTraits(const FamilyTraits& traits) {
    change();
    traits_ = traits;
}

FamilySymbol& Family::createSymbol(const AString& name) {
    change();
    FamilySymbol& symbol = getDocument()->add(std::make_unique<FamilySymbol>(name.empty() ? getName() : name, getId()));
    symbols_.push_back(symbol.getId());
    return symbol;
}

std::vector<ElementId> Family::collectExistingMasterIds() const {
    std::vector<ElementId> ids = symbols_;
    std::erase_if(ids, [this](ElementId id) { return !getDocument()->getElement(id); });
    return ids;
}

void Family::setOwnerSymbolId(ElementId id) {
    change();
    ownerSymbolId_ = id;
}

void Family::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(ownerSymbolId_);
}

std::vector<ElementId> Family::getContents() const {
    std::vector<ElementId> ids;
    for (const Member& member : members_)
        if (const Element* element = getDocument()->getElement(member.id); element && element->getOwnerFamilyId() == getId())
            ids.push_back(member.id);
    return ids;
}

std::vector<Family::Member>::const_iterator Family::findMember(ElementId id) const {
    return std::lower_bound(members_.begin(), members_.end(), id, [](const Member& member, ElementId wanted) { return member.id < wanted; });
}

FamElemVisibility Family::getVisibility(ElementId element) const {
    const auto member = findMember(element);
    return member != members_.end() && member->id == element ? member->visibility : FamElemVisibility(false);
}

ElementId Family::getDummyRefId(int i) const {
    return i >= 0 && i < static_cast<int>(dummyRefs_.size()) ? dummyRefs_[i] : ElementId();
}

void Family::addDummyRef(ElementId id) {
    Element* element = getDocument()->getElement(id);
    if (!element) return;
    element->setOwnerFamilyId(getId());
    change();
    dummyRefs_.push_back(id);
}

// A solid is drawn in the family that it belongs to.
static void moveToFamily(Element& element, ElementId family) {
    element.setOwnerFamilyId(family);
    const auto* solid = dynamic_cast<const GenSweep*>(&element);
    if (!solid) return;
    for (ElementId id : solid->getSketchIds())
        if (auto* sketch = element.getDocument()->getElementAs<Sketch>(id)) sketch->moveToFamily(family);
}

Err registerElementWithFamily(ADocument& document, ElementId familyId, ElementId elementId, const FamElemVisibility& visibility) {
    auto* family = document.getElementAs<Family>(familyId);
    Element* element = document.getElement(elementId);
    if (!family || !element || element == family) return 1;
    if (element->getOwnerFamilyId() != familyId) moveToFamily(*element, familyId);
    family->change();
    auto& members = family->members_;
    const auto place = members.begin() + (family->findMember(elementId) - members.cbegin());
    if (place != members.end() && place->id == elementId) place->visibility = visibility;
    else members.insert(place, {elementId, visibility});
    return 0;
}

// --- FamilySymbol ----------------------------------------------------------------------------------------

FamilySymbol::FamilySymbol(const AString& name, ElementId family) : familyId_(family) { setName(name); }

Family* FamilySymbol::getSymbolFamily() const { return getDocument() ? getDocument()->getElementAs<Family>(familyId_) : nullptr; }

ElementId FamilySymbol::getCategoryId() const {
    const Family* family = getSymbolFamily();
    return family ? family->getCategoryId() : ElementId();
}

AString FamilySymbol::getFamilyName() const {
    const Family* family = getSymbolFamily();
    return family ? family->getName() : AString();
}

bool FamilySymbol::isColumn() const { return getCategoryId() == OST_Columns || getCategoryId() == OST_StructuralColumns; }

template <int axis>
KindParameter FamilySymbol::sizeParameter(ElementId id) {
    return {id,
            [](const Element& e) {
                const double size = static_cast<const FamilySymbol&>(e).size_[axis];
                BBox box;
                const bool hasBox = size == 0 && e.getGRep() && e.getGRep()->getBBox(box) == 0;
                return ParameterValue(hasBox ? box.max[axis] - box.min[axis] : size);
            },
            [](Element& e, const ParameterValue& v) -> Err {
                if (!(v.asDouble() >= 0)) return 1;
                auto& symbol = static_cast<FamilySymbol&>(e);
                symbol.change();
                symbol.size_[axis] = v.asDouble();
                return 0;
            }};
}

std::span<const KindParameter> FamilySymbol::getKindParameters() const {
    static const KindParameter parameters[] = {sizeParameter<0>(FAMILY_WIDTH_PARAM), sizeParameter<2>(FAMILY_HEIGHT_PARAM)};
    return parameters;
}

void FamilySymbol::setOwnerInstanceId(ElementId id) {
    change();
    ownerInstanceId_ = id;
}

void FamilySymbol::listParents(std::vector<ElementId>& parents) const {
    ElementType::listParents(parents);
    parents.insert(parents.end(), {familyId_, ownerInstanceId_});
}

namespace {

// Types are shown by their own instances, and a void by the hole that it leaves.
bool isSeen(const Element& element) {
    const auto* sweep = dynamic_cast<const GenSweep*>(&element);
    return !(sweep && sweep->isCutting()) && !dynamic_cast<const ElementType*>(&element);
}

bool isSeenEverywhere(const FamElemVisibility& visibility) {
    return visibility == FamElemVisibility(true) || visibility == FamElemVisibility(false);
}

}  // namespace

GeomStepList FamilySymbol::getGeomSteps() const {
    if (const Family* family = getSymbolFamily())
        for (ElementId id : family->getContents())
            if (const Element& element = *getDocument()->getElement(id); isSeen(element) && element.getGeometry()) return element.getGeomSteps();
    return {};
}

// Shapes that are no sweeps may cut the family's wall, too.
std::vector<ElementId> FamilySymbol::getVoidsOfWall() const {
    std::vector<ElementId> voids;
    if (const VWall* wall = findHostWallInFamily(*getSymbolFamily()))
        for (const ElementId id : wall->getCutterIds())
            if (const auto* opening = getDocument()->getElementAs<ComplexOpening>(id))
                for (const ElementId piece : opening->getVoidIds()) voids.push_back(piece);
    return voids;
}

Err FamilySymbol::makeGRep(GRep& rep) const {
    if (!look_) return drawFamily(rep);
    look_->graphics.addTo(rep);
    return 0;
}

static std::shared_ptr<const GRep> shareUncut(const Element& element, const std::set<ElementId>& voids) {
    auto graphics = std::make_shared<GRep>();
    if (const auto* sweep = dynamic_cast<const GenSweep*>(&element)) return sweep->drawWithout(voids, *graphics) ? nullptr : graphics;
    const auto* const instance = dynamic_cast<const ImportInstance*>(&element);
    const auto* const symbol = instance ? dynamic_cast<const ImportSymbol*>(instance->getSymbol()) : nullptr;
    if (!symbol || !symbol->getUncut()) return element.shareGRep();
    symbol->getUncut()->addTo(*graphics);
    auto placed = std::make_shared<GRep>();
    placed->attachSubNode(std::make_unique<GInstance>(std::move(graphics), instance->getTrf()));
    return placed;
}

Err FamilySymbol::drawFamily(GRep& rep, const BodyOpenings* ignored) const {
    const Family* family = getSymbolFamily();
    if (!family) return 1;
    const std::vector<ElementId> voids = getVoidsOfWall();
    const std::set<ElementId> ignoredVoids = ignored ? ignored->getVoidIds() : std::set<ElementId>();
    for (ElementId id : family->getContents()) {
        const Element& element = *getDocument()->getElement(id);
        const bool isVoid = std::find(voids.begin(), voids.end(), id) != voids.end();
        if (!isSeen(element) || isVoid) continue;
        std::shared_ptr<const GRep> graphics = ignored ? shareUncut(element, ignoredVoids) : element.shareGRep();
        if (!graphics) continue;
        auto part = std::make_unique<GInstance>(std::move(graphics), Trf());
        if (const FamElemVisibility visibility = family->getVisibility(id); isSeenEverywhere(visibility)) {
            rep.attachSubNode(std::move(part));
        } else {
            auto filter = std::make_unique<GFilter>(visibility);
            filter->attachSubNode(std::move(part));
            rep.attachSubNode(std::move(filter));
        }
    }
    return 0;
}

std::unique_ptr<GRep> FamilySymbol::drawWithoutOpenings() const {
    const Family* const family = getSymbolFamily();
    const BodyOpenings* const openings = family && !look_ ? findBodyOpenings(*family) : nullptr;
    auto graphics = std::make_unique<GRep>();
    return openings && drawFamily(*graphics, openings) == 0 ? std::move(graphics) : nullptr;
}

void FamilySymbol::keepLook() {
    change();
    look_.reset();
    auto graphics = std::make_unique<GRep>();
    if (drawFamily(*graphics)) return;
    look_ = Look{SharedGRep(std::move(graphics)), getCuts()};
}

Err Family::finishEditing() {
    Transaction transaction(*getDocument(), "Finish a family");
    if (types_.size() > 0) {
        const FamilyParams current = params_;
        if (Err err = makeSymbolsOfTypes()) return err;
        if (Err err = applyParams(current)) return err;
    } else {
        for (const ElementId id : collectExistingMasterIds())
            if (Err err = getDocument()->getElementAs<FamilySymbol>(id)->setParams(params_)) return err;
    }
    for (FamilyInstance* instance : getDocument()->getElements<FamilyInstance>())
        if (const FamilySymbol* symbol = instance->getComputedSymbol(); symbol && symbol->getSymbolFamily() == this) instance->addParamsOfFamily();
    transaction.commit();
    return 0;
}

Err Family::makeSymbolsOfTypes() {
    std::vector<FamilySymbol*> symbols, free;
    for (const ElementId id : collectExistingMasterIds()) symbols.push_back(getDocument()->getElementAs<FamilySymbol>(id));
    std::ranges::copy_if(symbols, std::back_inserter(free), [this](const FamilySymbol* symbol) { return types_.find(symbol->getName()) < 0; });
    for (int i = 0; i < types_.size(); ++i) {
        const FamilyTypePair type = types_[i];
        const auto named = std::ranges::find(symbols, type.name, [](const FamilySymbol* symbol) { return symbol->getName(); });
        FamilySymbol* symbol = named != symbols.end() ? *named : free.empty() ? &createSymbol(type.name) : free.front();
        if (named == symbols.end() && !free.empty()) free.erase(free.begin());
        symbol->setName(type.name);
        if (Err err = applyParams(type.params)) return err;
        if (Err err = symbol->setParams(type.params)) return err;
        symbol->keepLook();
    }
    for (const FamilySymbol* left : free) {
        const ElementId id = left->getId();
        if (!left->hasOwnLook() || getDocument()->withChildren({&id, 1}).size() > 1) continue;
        if (Err err = getDocument()->deleteElementAndChildren(id)) return err;
    }
    return 0;
}

std::vector<HostCut> FamilySymbol::getCuts() const {
    if (look_) return look_->cuts;
    const Family* family = getSymbolFamily();
    const VWall* wall = family ? findHostWallInFamily(*family) : nullptr;
    return wall ? wall->getCuts() : std::vector<HostCut>();
}

Err finishFamilyImplForIFC(ADocument& document, ElementId familyId, ElementId level) {
    auto* family = document.getElementAs<Family>(familyId);
    if (!family || !family->isInPlace()) return 1;
    auto* symbol = document.getElementAs<FamilySymbol>(family->getOwnerSymbolId());
    if (!symbol) {
        symbol = &family->createSymbol();
        family->setOwnerSymbolId(symbol->getId());
    }
    auto* instance = document.getElementAs<FamilyInstance>(symbol->getOwnerInstanceId());
    if (!instance) {
        instance = &FamilyInstance::create(document, *symbol, Trf());
        symbol->setOwnerInstanceId(instance->getId());
    }
    if (level.isValid()) instance->setAssocLevelId(level);
    return 0;
}
