// Arrows with which users can flip the instances of a family.
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/XYZ.h"

enum class ControlIconType : int {
    FlipSides = 0,    // swaps front and back
    FlipHands = 1,    // swaps left and right
};

class ControlIconElem final : public ElementKind<ControlIconElem> {
public:
    // Creates a control that is visible in one view. The position is in the family's coordinates.
    ControlIconElem(ElementId view, ControlIconType type, const XYZ& position);
    ~ControlIconElem() override;

    ControlIconType getType() const { return type_; }
    const XYZ& getPosition() const { return position_; }

private:
    ControlIconType type_;
    XYZ position_;
};
