// Creates a room with the outline from the file. Lengths are in feet.
#pragma once

#include <cmath>

#include "host/geometry/solids/Geometry.h"
#include "module/import/creation/ElementCreator.h"

class RoomElementCreator final : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~RoomElementCreator() override;

    void setNumber(AString number) { number_ = std::move(number); }    // the default is the next free one
    void setLevelCreatorId(ElementCreatorId level) { level_ = level; }
    // The first loop is the outline, the others are holes.
    void setBoundaryLoops(std::vector<CurveLoop> loops) { loops_ = std::move(loops); }
    void setHeight(double height) { height_ = height; }
    void setFloorElevation(double elevation) { floorElevation_ = elevation; }    // relative to the model, not the level
    void setIsGrossArea(bool isGrossArea) { isGrossArea_ = isGrossArea; }        // true for the area of a whole storey
    // Sets the body of a space that isn't just its extruded outline, in the model's coordinates.
    void setBody(std::unique_ptr<Geometry> body) { body_ = std::move(body); }

    CreationPass getPass() const override {
        return number_.empty() ? CreationPass::RoomsWithoutNumber : CreationPass::Rooms;
    }
    bool isValid() const override { return !loops_.empty() && height_ > 0 && std::isfinite(height_); }

private:
    Err createInternal() override;

    AString number_;
    ElementCreatorId level_ = defaultLevelCreatorId;
    std::vector<CurveLoop> loops_;
    double height_ = 0, floorElevation_ = 0;
    bool isGrossArea_ = false;
    std::unique_ptr<Geometry> body_;
};
