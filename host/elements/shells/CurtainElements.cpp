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

static std::unique_ptr<GRep> show(const Geometry* body) {
    auto graphics = std::make_unique<GRep>();
    if (body) graphics->attachSubNode(body->copy());
    return graphics;
}

MullionBase::MullionBase(std::shared_ptr<const Geometry> body) : ElementKind(show(body.get())) { setCategoryId(OST_CurtainWallMullions); }
