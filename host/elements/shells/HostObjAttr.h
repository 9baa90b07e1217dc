// The types of walls, floors, roofs and ceilings, which define their layers.
#pragma once

#include "host/document/model/Element.h"
#include "host/elements/shells/CompoundStructure.h"

class HostObjAttr : public ElementType {
public:
    ~HostObjAttr() override;

    // The layers of the type. Without any, its elements have no body.
    const CompoundStructure& getCompoundStructure() const { return structure_; }
    void setCompoundStructure(CompoundStructure structure);

    double getWidth() const { return structure_.getWidth(); }
    void setWidth(double width);    // replaces all layers by one, or by none if the width isn't finite and positive

protected:
    HostObjAttr(ElementId category, double width);    // a width of 0 means no layers yet
    HostObjAttr(const HostObjAttr&) = default;
    HostObjAttr& operator=(const HostObjAttr&) = default;

private:
    CompoundStructure structure_;
};

enum class WallFunction { Interior = 0, Exterior = 1 };

class BasicWallType final : public ElementKind<BasicWallType, HostObjAttr> {
public:
    explicit BasicWallType(double width, WallFunction function = WallFunction::Exterior);
    ~BasicWallType() override;

    WallFunction getWallFunction() const { return function_; }
    void setWallFunction(WallFunction function);

protected:
    std::span<const KindParameter> getKindParameters() const override;    // whether it is exterior

private:
    WallFunction function_;
};

// A floor type. RoofAttributes and CeilingAttributes are the types of roofs and ceilings.
class FloorAttributes final : public ElementKind<FloorAttributes, HostObjAttr> {
public:
    explicit FloorAttributes(double width);
    ~FloorAttributes() override;
};

class RoofAttributes final : public ElementKind<RoofAttributes, HostObjAttr> {
public:
    explicit RoofAttributes(double width);
    ~RoofAttributes() override;
};

class CeilingAttributes final : public ElementKind<CeilingAttributes, HostObjAttr> {
public:
    explicit CeilingAttributes(double width);
    ~CeilingAttributes() override;
};
