#include "host/elements/shells/CurtainElements.h"

#include "host/document/display/GGroup.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInCategories.h"

CurtainElement::~CurtainElement() = default;
CurtaSystem::~CurtaSystem() = default;
CurtainGridLine::~CurtainGridLine() = default;
MullionBase::~MullionBase() = default;

CurtainElement::CurtainElement(ElementId level) {
    setCategoryId(OST_Walls);
    setAssocLevelId(level);
}

Trf CurtainElement::getPlacement() const { return Trf::concatTrf(HostObj::getPlacement(), placement_); }

// Panels that are components are placed relative to the curtain wall, so they move with its placement.
Err CurtainElement::moveBy(const Trf& by) {
    const ADocument& document = *getDocument();
    const Trf newPlacement = Trf::concatTrf(by, getPlacement());
    change();
    placement_ = Trf::concatTrf(HostObj::getPlacement().getInverse(), newPlacement);
    for (int i = 0; i < numCGDrivers(); ++i) {
        // Panels that are walls or floors stay where they are if they would tilt.
        for (const ElementId id : getCurtainGrid(i)->getAllPanelIds())
            if (auto* const panel = document.getElementAs<HostObj>(id)) (void)panel->moveBy(by);
        for (const ElementId id : getCurtainGrid(i)->getAllGridLineIds())
            if (auto* const line = document.getElementAs<CurtainGridLine>(id)) line->moveBy(by);
    }
    return 0;
}

static std::unique_ptr<GRep> wrapInGRep(const Geometry* body) {
    auto graphics = std::make_unique<GRep>();
    if (body) graphics->attachSubNode(body->copy());
    return graphics;
}

void CurtainGridLine::joinCurtain(ElementId curtain) {
    change();
    curtainId_ = curtain;
    for (const ElementId id : mullionIds_)
        if (auto* const mullion = getDocument()->getElementAs<MullionBase>(id)) mullion->joinCurtain(curtain);
}

void CurtainGridLine::moveBy(const Trf& by) {
    for (const ElementId id : mullionIds_)
        if (auto* const mullion = getDocument()->getElementAs<MullionBase>(id)) mullion->moveBy(by);
}

void CurtainGridLine::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(curtainId_);
}

MullionBase::MullionBase(std::shared_ptr<const Geometry> body) : ElementKind(wrapInGRep(body.get())) {
    setCategoryId(OST_CurtainWallMullions);
}

void MullionBase::joinCurtain(ElementId curtain) {
    change();
    curtainId_ = curtain;
    if (!getAssocLevelId().isValid()) setAssocLevelId(getDocument()->getElement(curtain)->getAssocLevelId());
}

void MullionBase::listParents(std::vector<ElementId>& parents) const {
    StoredShapeElem::listParents(parents);
    parents.push_back(curtainId_);
}
