// Merges the boundaries of rooms. Collinear lines, and arcs of one circle, are sorted by their start and merged where
// they overlap. Files contain rounded values, so lines and circles are compared with a tolerance.
#include "module/import/creation/BoundaryCurves.h"

#include <algorithm>
#include <array>
#include <set>

#include "host/geometry/polygons/PointPool.h"

namespace {

// Lines this close count as one. Some programs round to millimetres, and a wing of a building may be turned by a
// hundredth of a degree.
constexpr double kLineTolerance = 0.02;          // feet; 6 mm
constexpr double kDirectionTolerance = 0.001;    // a millimetre in a metre

struct Stretch {
    double from, to;    // positions along a line, or angles
    XYZ start, end;
};
using Stretches = std::vector<Stretch>;

// Merges overlapping stretches, but not those that merely touch.
Stretches joinOverlapping(Stretches stretches, double tolerance) {
    std::ranges::sort(stretches, {}, &Stretch::from);
    Stretches joined;
    for (const Stretch& next : stretches) {
        if (joined.empty() || next.from > joined.back().to - tolerance) joined.push_back(next);
        else if (Stretch& last = joined.back(); next.to > last.to) last.to = next.to, last.end = next.end;
    }
    return joined;
}

Stretches& getOrAddGroup(std::vector<Stretches>& groups, std::size_t index) {
    if (index == groups.size()) groups.emplace_back();
    return groups[index];
}

void mergeLines(std::vector<GLine> lines, std::vector<std::unique_ptr<GCurve>>& merged) {
    // The first line of a group determines its direction. Long lines come first, because rounding turns them least.
    std::ranges::stable_sort(lines, std::greater(), &GLine::approxLength);
    PointPool directions(2 * kDirectionTolerance);
    PointPool offsets(kLineTolerance);    // x is the distance from the origin, and y the index of the direction
    std::vector<Stretches> groups;
    for (const GLine& line : lines) {
        // Doubling the angle makes opposite directions equal.
        const XYZ& d = line.getDirection();
        const int directionIndex = directions.findOrAdd({d.x * d.x - d.y * d.y, 2 * d.x * d.y, 0});
        const double angle = std::atan2(directions[directionIndex].y, directions[directionIndex].x) / 2;
        const XYZ groupDirection(std::cos(angle), std::sin(angle), 0);
        XYZ start = line.getEnd(0), end = line.getEnd(1);
        if (vecDot(d, groupDirection) < 0) std::swap(start, end);
        const double offset = vecCross(groupDirection, (start + end) / 2).z;
        getOrAddGroup(groups, offsets.findOrAdd({offset, static_cast<double>(directionIndex), 0}))
            .push_back({vecDot(start, groupDirection), vecDot(end, groupDirection), start, end});
    }
    for (Stretches& group : groups)
        for (const Stretch& s : joinOverlapping(std::move(group), kVertexTolerance))
            merged.push_back(std::make_unique<GLine>(s.start, s.end));
}

Stretch getArcStretch(const GArc& arc) {
    const XYZ start = arc.getEnd(arc.getNorm().z > 0 ? 0 : 1) - arc.getCenter();
    const double angle = std::atan2(start.y, start.x), from = angle < 0 ? angle + 2 * kPi : angle;
    return {from, from + arc.getEndParam(1) - arc.getEndParam(0), {}, {}};
}

// Merges the last arc with the first ones if it extends past the full turn and overlaps them.
void joinLastWithFirst(Stretches& arcs, double tolerance) {
    Stretch& last = arcs.back();
    std::size_t numJoined = 0;
    for (; numJoined + 1 < arcs.size() && arcs[numJoined].from + 2 * kPi <= last.to - tolerance; ++numJoined)
        last.to = std::max(last.to, arcs[numJoined].to + 2 * kPi);
    arcs.erase(arcs.begin(), arcs.begin() + static_cast<std::ptrdiff_t>(numJoined));
}

void mergeArcs(const std::vector<GArc>& arcs, std::vector<std::unique_ptr<GCurve>>& merged) {
    PointPool centers(kLineTolerance);
    PointPool circles(kLineTolerance);    // x is the radius, and y the index of the centre
    std::vector<Stretches> groups;
    for (const GArc& arc : arcs) {
        const int centerIndex = centers.findOrAdd(arc.getCenter());
        getOrAddGroup(groups, circles.findOrAdd({arc.getRadius(), static_cast<double>(centerIndex), 0}))
            .push_back(getArcStretch(arc));
    }
    for (std::size_t i = 0; i < groups.size(); ++i) {
        const XYZ& circle = circles[static_cast<int>(i)];
        const double tolerance = kVertexTolerance / circle.x;
        const auto addArc = [&](double from, double to) {
            merged.push_back(std::make_unique<GArc>(centers[static_cast<int>(circle.y)], circle.x, XYZ(1, 0, 0),
                                                    XYZ(0, 1, 0), from, to));
        };
        Stretches joined = joinOverlapping(std::move(groups[i]), tolerance);
        joinLastWithFirst(joined, tolerance);
        for (const Stretch& s : joined) {
            if (s.to - s.from < 2 * kPi - tolerance) addArc(s.from, s.to);
            else addArc(0, kPi), addArc(kPi, 2 * kPi);
        }
    }
}

// Adds each ellipse or spline once. They count as equal if their ends and midpoints are.
void mergeOtherCurves(const std::vector<std::unique_ptr<GCurve>>& curves,
                      std::vector<std::unique_ptr<GCurve>>& merged) {
    PointPool points(kVertexTolerance);
    std::set<std::array<int, 3>> endsAndMidpoints;
    for (const std::unique_ptr<GCurve>& curve : curves) {
        const auto [smallerIndex, largerIndex] =
            std::minmax({points.findOrAdd(curve->getEnd(0)), points.findOrAdd(curve->getEnd(1))});
        if (endsAndMidpoints.insert({smallerIndex, largerIndex, points.findOrAdd(curve->evaluate(0.5, true).point)})
                .second)
            merged.push_back(curve->copy());
    }
}

}    // namespace

// Outlines smaller than this in plan aren't drawn. Some programs write them for tiny gaps between walls.
static constexpr double kSmallestOutline = 0.03;    // feet; 9 mm

void BoundaryCurves::add(const CurveLoop& outline) {
    const double elevation = level_.getOrigin().z;
    const BBox box = outline.getBBox();
    if (!(box.min.z <= elevation + kVertexTolerance && box.max.z >= elevation - kVertexTolerance)) return;
    if (std::hypot(box.max.x - box.min.x, box.max.y - box.min.y) < kSmallestOutline) return;
    for (const GCurve& side : outline) {
        std::unique_ptr<GCurve> projected = projectCurveOnToPlane(side, level_);
        if (!projected || projected->isTooShort()) continue;
        if (projected->curveType() == CurveType::Line) lines_.push_back(static_cast<const GLine&>(*projected));
        else if (projected->curveType() == CurveType::Arc) arcs_.push_back(static_cast<const GArc&>(*projected));
        else others_.push_back(std::move(projected));
    }
}

void BoundaryCurves::addWall(const CurveLoop& footprint, double bottom, double top) {
    constexpr double kMinOverlap = 1, kHeadroom = 6;    // feet
    const double floor = level_.getOrigin().z;
    if (std::min(top, floor + kHeadroom) - std::max(bottom, floor) > kMinOverlap) walls_.add(footprint);
}

std::vector<std::unique_ptr<GCurve>> BoundaryCurves::merge() const {
    std::vector<std::unique_ptr<GCurve>> merged;
    mergeLines(lines_, merged);
    mergeArcs(arcs_, merged);
    mergeOtherCurves(others_, merged);
    return walls_.leaveOutCovered(std::move(merged));
}
