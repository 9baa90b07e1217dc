// A groove along the whole side of a wall, such as a shadow gap. It moves with the wall, and reaches into its corners.
//
//   const WallGroove* groove =
//       WallGroove::create(document, wall, {.isOnLeft = true, .heightAboveBase = 1, .width = 0.3, .depth = 0.1});
#pragma once

#include "host/elements/shells/VWall.h"

struct GrooveShape {
    bool isOnLeft = false;         // on the left side of the location line
    double heightAboveBase = 0;    // of the lower edge
    double width = 0;              // vertical
    double depth = 0;              // into the wall
};

class WallGroove final : public ElementKind<WallGroove>, public HostCutter {
public:
    WallGroove(ElementId wallId, const GrooveShape& shape) : wallId_(wallId), shape_(shape) {}
    ~WallGroove() override;
    // Returns null if there is no such wall, or the groove has no width or depth.
    static WallGroove* create(ADocument& document, ElementId wallId, const GrooveShape& shape);

    ElementId getHostId() const override { return wallId_; }

    GeomStep::Kind getStepKind() const override { return GeomStep::Groove; }
    std::vector<HostCut> getCuts(const HostObj& wall) const override;
    void followWall(const Trf& movement) override;

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId wallId_;
    GrooveShape shape_;
};
