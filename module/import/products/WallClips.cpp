#include "module/import/products/WallClips.h"

#include "host/geometry/solids/Solids.h"

void applyLevelCuts(IFCExtrusion& body, std::vector<IFCExtrusion>& cuts) {
    std::erase_if(cuts, [&](const IFCExtrusion& cut) {
        if (cut.cut != IFCCut::HalfSpace || !vecsAreParallel(cut.normal, body.direction)) return false;
        const double at = vecDot(cut.loops[0].first()->getEnd(0) - body.loops[0].first()->getEnd(0), body.direction);
        if (vecDot(cut.normal, body.direction) > 0) {
            body.depth = std::min(body.depth, at);
        } else if (at > 0) {
            for (CurveLoop& loop : body.loops) loop.move(body.direction * at);
            body.depth -= at;
        }
        return true;
    });
}

std::optional<CurveLoop> findElevation(const IFCExtrusion& body, const XYZ& side, std::vector<IFCExtrusion>& cuts) {
    const bool areBounded = std::ranges::all_of(cuts, [](const IFCExtrusion& cut) { return cut.cut == IFCCut::BoundedHalfSpace; });
    if (cuts.empty() || !areBounded) return {};
    Geometry wall;
    if (addExtrusionToGeometry(body, wall)) return {};
    for (const IFCExtrusion& cut : cuts) {
        Geometry tool;
        if (addExtrusionToGeometry(cut, tool) || booleanSolidsCopySecondOperand(wall, tool, BooleanType::Difference)) return {};
    }
    const Face* front = nullptr;
    for (const Face& face : wall.faces()) {
        if (!face.isPlanar() || face.numLoops() != 1) return {};
        const double cosine = vecDot(face.getOutwardNormal(), side);
        if (almostEqual(cosine, 1)) {
            if (front) return {};
            front = &face;
        } else if (!almostEqual(cosine, -1) && std::abs(cosine) > kTolerance) {
            return {};
        }
    }
    if (!front || static_cast<int>(wall.faces().size()) != front->getLoop(0).numEdges() + 2) return {};
    cuts.clear();
    return convertEdgeLoopToCurveLoop(front->getLoop(0));
}
