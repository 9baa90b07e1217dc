#include "host/elements/shells/WallInserts.h"

#include <algorithm>

#include "host/document/model/ADocument.h"
#include "host/elements/shells/Openings.h"

Plane WallInserts::getAcross(const VWall& wall) { return {wall.getElevationPlane().getXVec(), {}}; }

WallInserts::WallInserts(const VWall& wall) : wall_(wall) {
    const Plane across = getAcross(wall);
    for (const ElementId id : wall.getCutterIds()) {
        std::vector<XYZ> points;
        for (const HostCut& cut : wall.getCutsBy(id)) std::ranges::copy(cut.getPoints(), std::back_inserter(points));
        if (points.empty()) continue;
        const auto* const opening = wall.getDocument()->getElementAs<OpeningBase>(id);
        inserts_.push_back({opening ? opening->getFillingId() : id, getSpan(points, across),
                            getSpan(points, Plane(wall.getZVec(), {}))});
    }
}

bool WallInserts::isInWall(const WallInsert& insert) const {
    const GCurve& line = *wall_.getCurve();
    return getSpan(std::array{line.getEnd(0), line.getEnd(1)}, getAcross(wall_)).reaches(insert.along);
}

double WallInserts::getOverlap(const WallInsert& insert, double by) const {
    const Span place{insert.along.from + by, insert.along.to + by};
    const auto overlap = [](const Span& a, const Span& b) { return std::min(a.to, b.to) - std::max(a.from, b.from); };
    double most = 0;
    for (const WallInsert& other : inserts_)
        if (&other != &insert)
            most = std::max(most, std::min(overlap(other.along, place), overlap(other.upwards, insert.upwards)));
    return most;
}

bool WallInserts::tryMoveUp(WallInsert& insert, double by, double overlap) {
    auto* const cutter = wall_.getDocument()->getElementAs<HostCutter>(insert.id);
    if (!cutter || getOverlap(insert, by) > overlap + kVertexTolerance) return false;
    cutter->moveUp(wall_.getElevationPlane().getXVec() * by);
    insert.along = {insert.along.from + by, insert.along.to + by};
    return true;
}
