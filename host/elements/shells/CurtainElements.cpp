#include "host/elements/shells/CurtainElements.h"

#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInCategories.h"

CurtainElement::~CurtainElement() = default;
CurtaSystem::~CurtaSystem() = default;
CurtainGridLine::~CurtainGridLine() = default;
MullionBase::~MullionBase() = default;

CurtainElement::CurtainElement(ElementId level) {
    setCategoryId(OST_Walls);
    setAssocLevelId(level);
}

MullionBase::MullionBase(std::shared_ptr<const Geometry> body) : body_(std::move(body)) { setCategoryId(OST_CurtainWallMullions); }

Err MullionBase::makeGRep(GRep& rep) const {
    if (body_) rep.attachSubNode(body_->copy());
    return 0;
}
