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

namespace {

// Where the cut reaches them, it reaches an end. Mitred ends are longer on one side.
struct EndsInPlan { double start = -HUGE_VAL, end = HUGE_VAL, length = 0; };

EndsInPlan findEnds(const CurveLoop& footprint, const XYZ& along) {
    double low = HUGE_VAL, high = -HUGE_VAL;
    const std::vector<XYZ> corners = footprint.tessellate();
    for (const XYZ& p : corners) low = std::min(low, vecDot(p, along)), high = std::max(high, vecDot(p, along));
    if (footprint.numCurves() != 4) return {low, high, high - low};
    EndsInPlan ends{.length = high - low};
    for (const XYZ& p : corners) {
        const double at = vecDot(p, along);
        if (at < (low + high) / 2) ends.start = std::max(ends.start, at);
        else ends.end = std::min(ends.end, at);
    }
    return ends;
}

}  // namespace

void runOnBeyondEnds(const IFCExtrusion& body, const XYZ& along, std::vector<IFCExtrusion>& cuts) {
    const EndsInPlan ends = findEnds(body.loops[0], along);
    for (IFCExtrusion& cut : cuts) {
        const double slant = vecDot(cut.direction, cut.normal);
        const bool hasLines = std::ranges::all_of(cut.loops[0], [](const GCurve& side) { return side.curveType() == CurveType::Line; });
        if (cut.cut != IFCCut::BoundedHalfSpace || !hasLines || cut.loops.size() != 1 || !vecsAreParallel(cut.direction, {0, 0, 1})) continue;
        const XYZ onwards = (along - cut.direction * (vecDot(along, cut.normal) / slant)) * ends.length;    // in the plane that cuts
        std::vector<XYZ> corners;
        for (const GCurve& side : cut.loops[0]) {
            const XYZ corner = side.getEnd(0);
            const double at = vecDot(corner, along);
            corners.push_back(at >= ends.end - kVertexTolerance ? corner + onwards : at <= ends.start + kVertexTolerance ? corner - onwards : corner);
        }
        cut.loops[0] = CurveLoop::polygon(corners);
        cut.depth += ends.length;    // the wall may rise above a slope that goes down
    }
}
