#include "module/import/products/PlaneCuts.h"

#include <algorithm>

#include "host/geometry/solids/Solids.h"

void applyPerpendicularCuts(IFCExtrusion& body, std::vector<IFCExtrusion>& cuts) {
    std::erase_if(cuts, [&](const IFCExtrusion& cut) {
        if (cut.cutKind != IFCCut::HalfSpace || !vecsAreParallel(cut.normal, body.direction)) return false;
        const double distance =
            vecDot(cut.loops[0].first()->getEnd(0) - body.loops[0].first()->getEnd(0), body.direction);
        if (vecDot(cut.normal, body.direction) > 0) {
            body.depth = std::min(body.depth, distance);
        } else if (distance > 0) {
            for (CurveLoop& loop : body.loops) loop.move(body.direction * distance);
            body.depth -= distance;
        }
        return true;
    });
}

std::optional<CurveLoop> replaceCutsByOutline(const IFCExtrusion& body, const XYZ& sideNormal,
                                              std::vector<IFCExtrusion>& cuts) {
    const bool areBounded =
        std::ranges::all_of(cuts, [](const IFCExtrusion& cut) { return cut.cutKind == IFCCut::BoundedHalfSpace; });
    if (cuts.empty() || !areBounded) return {};
    Geometry wall;
    if (addExtrusionToGeometry(body, wall)) return {};
    for (const IFCExtrusion& cut : cuts) {
        Geometry tool;
        if (addExtrusionToGeometry(cut, tool) || booleanSolidsCopySecondOperand(wall, tool, BooleanType::Difference))
            return {};
    }
    const Face* front = nullptr;
    for (const Face& face : wall.faces()) {
        if (!face.isPlanar() || face.numLoops() != 1) return {};
        const double cosine = vecDot(face.getOutwardNormal(), sideNormal);
        if (almostEqual(cosine, 1)) {
            if (front) return {};
            front = &face;
        } else if (!almostEqual(cosine, -1) && std::abs(cosine) > kTolerance) {
            return {};
        }
    }
    if (!front || static_cast<int>(wall.faces().size()) != front->getLoop(0).numEdges() + 2) return {};
    CurveLoop outline = convertEdgeLoopToCurveLoop(front->getLoop(0));
    if (curveLoopIntersectsSelf(outline)) return {};    // the host can't build such walls
    cuts.clear();
    return outline;
}

namespace {

// The ends of the wall along a direction. In a footprint with four sides, mitred ends are measured at the inner corner.
struct EndsInPlan {
    double start = -HUGE_VAL, end = HUGE_VAL, length = 0;
};

EndsInPlan findEnds(const CurveLoop& footprint, const XYZ& direction) {
    double low = HUGE_VAL, high = -HUGE_VAL;
    const std::vector<XYZ> corners = footprint.tessellate();
    for (const XYZ& p : corners) low = std::min(low, vecDot(p, direction)), high = std::max(high, vecDot(p, direction));
    if (footprint.numCurves() != 4) return {low, high, high - low};
    EndsInPlan ends{.length = high - low};
    for (const XYZ& p : corners) {
        const double position = vecDot(p, direction);
        if (position < (low + high) / 2) ends.start = std::max(ends.start, position);
        else ends.end = std::min(ends.end, position);
    }
    return ends;
}

// Moves the sides whose two corners have the same offset. Sides that only touch these, such as a mitre, stay in place.
std::vector<XYZ> stretch(const std::vector<XYZ>& corners, const std::vector<XYZ>& offsets) {
    std::vector<XYZ> stretched;
    const std::size_t count = corners.size();
    // The corners of a cut at the tip of a mitred end all have the same offset. Such a cut isn't stretched.
    if (std::ranges::all_of(offsets, [&](const XYZ& offset) { return offset == offsets[0]; })) return corners;
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t previous = (i + count - 1) % count, next = (i + 1) % count;
        const XYZ &corner = corners[i], &offset = offsets[i];
        const bool isMoved = offset != XYZ(), differsFromNext = offsets[next] != offset,
                   differsFromPrevious = offsets[previous] != offset;
        // The old corner is kept, too, unless it would be on the side that gets longer.
        const auto keepsOldCorner = [&](std::size_t neighbour) {
            return !vecsAreParallel(corners[neighbour] - corner, offset);
        };
        if (!isMoved || (differsFromPrevious && differsFromNext)) {
            stretched.push_back(corner);
            continue;
        }
        if (differsFromPrevious && keepsOldCorner(previous)) stretched.push_back(corner);
        stretched.push_back(corner + offset);
        if (differsFromNext && keepsOldCorner(next)) stretched.push_back(corner);
    }
    return stretched;
}

constexpr double kCutExtension = 300;    // feet, more than users will extend a wall

// Enlarges the square that represents an unbounded half-space.
void widen(CurveLoop& square) {
    std::vector<XYZ> corners;
    for (const GCurve& side : square) corners.push_back(side.getEnd(0));
    const XYZ middle = (corners[0] + corners[2]) / 2;
    for (XYZ& corner : corners) corner += (corner - middle) * (kCutExtension / vecDist(corner, middle));
    square = CurveLoop::polygon(corners);
}

// Extends a bounded half-space beyond the wall where its boundary reaches an end of the wall or, if `direction` runs
// across the wall, a side.
void extendAlong(IFCExtrusion& cut, const CurveLoop& footprint, const XYZ& direction) {
    const EndsInPlan ends = findEnds(footprint, direction);
    const double cosine = vecDot(cut.direction, cut.normal);
    // A vector that is parallel to the cutting plane, and leads far beyond the wall.
    const XYZ extension =
        (direction - cut.direction * (vecDot(direction, cut.normal) / cosine)) * std::max(ends.length, kCutExtension);
    std::vector<XYZ> corners, offsets;
    for (const GCurve& side : cut.loops[0]) {
        const double position = vecDot(corners.emplace_back(side.getEnd(0)), direction);
        offsets.push_back(position >= ends.end - kVertexTolerance     ? extension
                          : position <= ends.start + kVertexTolerance ? -extension
                                                                      : XYZ());
    }
    cut.loops[0] = CurveLoop::polygon(stretch(corners, offsets));
}

}    // namespace

void extendCutsBeyondWall(const IFCExtrusion& body, const GCurve& locationLine, std::vector<IFCExtrusion>& cuts) {
    for (IFCExtrusion& cut : cuts) {
        if (cut.cutKind == IFCCut::Solid) continue;
        cut.depth += kCutExtension;
        const bool hasStraightSides =
            std::ranges::all_of(cut.loops[0], [](const GCurve& side) { return side.curveType() == CurveType::Line; });
        if (cut.cutKind == IFCCut::HalfSpace) {
            widen(cut.loops[0]);
        } else if (locationLine.curveType() == CurveType::Line && hasStraightSides && cut.loops.size() == 1 &&
                   vecsAreParallel(cut.direction, {0, 0, 1})) {
            const XYZ lineDirection = locationLine.evaluate(0, true).tangent;
            extendAlong(cut, body.loops[0], lineDirection);
            extendAlong(cut, body.loops[0], vecCross({0, 0, 1}, lineDirection));
        }
    }
}
