#include "host/elements/components/Instance.h"

#include "host/document/display/GGroup.h"
#include "host/elements/sketch/DatumPlane.h"

Instance::~Instance() = default;

Trf Instance::getBase() const {
    const auto* level = getDocument() ? getDocument()->getElementAs<Level>(getAssocLevelId()) : nullptr;
    return Trf::translation({0, 0, level ? level->getElevation() : 0});
}

void Instance::setTrf(const Trf& trf) {
    change();
    trfFromBase_ = Trf::concatTrf(getBase().getInverse(), trf);
}

void Instance::move(const XYZ& by) {
    Trf moved = getTrf();
    moved.origin += by;
    setTrf(moved);
}

double Instance::getHeightAboveLevel() const { return getTrf().origin.z - Instance::getBase().origin.z; }

void Instance::setHeightAboveLevel(double height) {
    Trf placement = getTrf();
    placement.origin.z = Instance::getBase().origin.z + height;
    setTrf(placement);
}

void Instance::setAssocLevelId(ElementId id) {
    const Trf placement = getTrf();
    Element::setAssocLevelId(id);
    Instance::setTrf(placement);    // an override would also move openings
}

const ElementType* Instance::getSymbol() const {
    return getDocument() ? getDocument()->getElementAs<ElementType>(getTypeId()) : nullptr;
}

Err Instance::makeGRep(GRep& rep) const {
    const ElementType* symbol = getSymbol();
    std::shared_ptr<const GRep> graphics = symbol ? symbol->shareGRep() : nullptr;
    if (!graphics) return 1;
    rep.attachSubNode(std::make_unique<GInstance>(std::move(graphics), getTrf()));
    return 0;
}
