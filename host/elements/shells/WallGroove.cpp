#include "host/elements/shells/WallGroove.h"

#include "host/document/model/ADocument.h"

WallGroove::~WallGroove() = default;

WallGroove* WallGroove::create(ADocument& document, ElementId wallId, const GrooveShape& shape) {
    auto* wall = document.getElementAs<VWall>(wallId);
    if (!wall || !(shape.width > kVertexTolerance && shape.depth > kVertexTolerance)) return nullptr;
    WallGroove& groove = document.add(std::make_unique<WallGroove>(wallId, shape));
    wall->addCutter(groove.getId());
    return &groove;
}

// Returns the groove's outline in plan, extruded upwards.
std::vector<HostCut> WallGroove::getCuts(const HostObj& host) const {
    const auto* wall = dynamic_cast<const VWall*>(&host);
    if (!wall) return {};
    std::unique_ptr<GCurve> outerSide = wall->getCurveAlongSide(shape_.isOnLeft ? -1 : 1, 0);
    const std::unique_ptr<GCurve> innerSide = wall->getCurveAlongSide(shape_.isOnLeft ? -1 : 1, shape_.depth);
    if (!outerSide || !innerSide) return {};
    outerSide->flip();
    HostCut cut{.loop = CurveLoop(), .direction = wall->getZVec(), .isThrough = false, .depth = shape_.width};
    cut.loop->append(*innerSide);
    cut.loop->append(GLine(innerSide->getEnd(1), outerSide->getEnd(0)));
    cut.loop->append(*outerSide);
    cut.loop->append(GLine(outerSide->getEnd(1), innerSide->getEnd(0)));
    double bottom = 0, top = 0;
    wall->getZSpan(bottom, top);
    cut.loop->move({0, 0, bottom + shape_.heightAboveBase - innerSide->getEnd(0).z});
    return {std::move(cut)};
}

void WallGroove::followWall(const Trf& movement) {
    change();
    shape_.isOnLeft = shape_.isOnLeft == (movement.determinant() > 0);
}

void WallGroove::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(wallId_);
}
