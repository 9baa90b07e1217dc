#include "host/elements/shells/WallInserts.h"

#include <algorithm>

#include "host/document/model/ADocument.h"
#include "host/elements/shells/Openings.h"

Plane WallInserts::getPlaneAcross(const VWall& wall) { return {wall.getElevationPlane().getXVec(), {}}; }

WallInserts::WallInserts(const VWall& wall) : wall_(wall) {
    const Plane across = getPlaneAcross(wall);
    for (const ElementId id : wall.getCutterIds()) {
        const auto* const cutter = wall.getDocument()->getElementAs<HostCutter>(id);
        if (!cutter || !cutter->isInsert()) continue;
        std::vector<XYZ> points;
        for (const HostCut& cut : wall.getCutsBy(id)) std::ranges::copy(cut.getPoints(), std::back_inserter(points));
        if (points.empty()) continue;
        const auto* const opening = wall.getDocument()->getElementAs<OpeningBase>(id);
        inserts_.push_back({opening ? opening->getFillingId() : id, getDistanceRange(points, across),
                            getDistanceRange(points, Plane(wall.getZVec(), {}))});
    }
}

void WallInserts::tryMoveAlong(WallInsert& insert, double distance) {
    const Range moved{insert.rangeAlongWall.from + distance, insert.rangeAlongWall.to + distance};
    const auto getOverlap = [](const Range& a, const Range& b) {
        return std::max(0., std::min(a.to, b.to) - std::max(a.from, b.from));
    };
    // An insert that already overlaps the moved one, such as a gable-shaped opening above a window, is only an obstacle
    // if the move increases the overlap.
    const auto isInTheWay = [&](const WallInsert& other) {
        return getOverlap(other.rangeAlongWall, moved) >
                   getOverlap(other.rangeAlongWall, insert.rangeAlongWall) + kVertexTolerance &&
               getOverlap(other.heightRange, insert.heightRange) > kVertexTolerance;
    };
    auto* const cutter = wall_.getDocument()->getElementAs<HostCutter>(insert.id);
    if (!cutter || std::ranges::any_of(inserts_, isInTheWay)) return;
    cutter->moveAlongWall(wall_.getElevationPlane().getXVec() * distance);
    insert.rangeAlongWall = moved;
}
