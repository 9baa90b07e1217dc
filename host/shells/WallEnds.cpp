// Where walls end in plan. Each wall works out its own ends from the lines and widths of those it is joined with, so a
// joint needs no body but the wall's own, and neighbours fit without a gap.
#include <algorithm>

#include "host/model/ADocument.h"
#include "host/shells/VWall.h"

namespace {

// Walls that meet at a sharper angle than about ten degrees would end in needles; they end square instead.
constexpr double kLongestTip = 12;    // half widths

// A wall of a joint, as it is seen from there.
struct Arm {
    const GCurve* line;
    double halfWidth;
    bool isStart;
    XYZ foot, away;    // where its line ends, and the way from there into the wall

    Arm(const VWall& wall, int end) : line(wall.getCurve_()), halfWidth(wall.getWidth() / 2), isStart(end == 0) {
        const CurvePoint at = line->evaluate(end, true);
        foot = at.point;
        away = isStart ? at.tangent : -at.tangent;
    }
    // The side to the left or right of who looks into the wall.
    std::unique_ptr<GCurve> side(bool left) const { return line->offset(left == isStart ? -halfWidth : halfWidth); }
};

// Of two curves that are prolonged as far as they must, the meeting nearest to a place.
bool meet(const GCurve* a, const GCurve* b, const XYZ& near, XYZ& point) {
    if (!a || !b) return false;
    if (a->curveType() == CurveType::Line && b->curveType() == CurveType::Line)
        return lineXline(static_cast<const GLine&>(*a), static_cast<const GLine&>(*b), point) == 0;
    std::vector<double> onA, onB;
    if (intersectCurves(*a, *b, onA, onB, true) != CurveMeeting::Point) return false;
    double nearest = std::numeric_limits<double>::infinity();
    for (const double share : onA)
        if (const XYZ p = a->evaluate(share, true).point; vecDist(p, near) < nearest) nearest = vecDist(p, near), point = p;
    return true;
}

// Both sides of a wall run into another line. The points come from left to right, looking into the wall.
std::vector<XYZ> cutAlong(const Arm& own, const GCurve* line) {
    std::vector<XYZ> points(2);
    for (const bool left : {true, false})
        if (!meet(own.side(left).get(), line, own.foot, points[!left])) return {};
    return points;
}

// One side of a wall that another runs into or past: the one that it reaches first, or the one beyond.
std::unique_ptr<GCurve> pickSide(const Arm& own, const GCurve& other, double halfWidth, bool first) {
    std::unique_ptr<GCurve> sides[] = {other.offset(-halfWidth), other.offset(halfWidth)};
    XYZ at[2];
    for (int i : {0, 1})
        if (!meet(own.line, sides[i].get(), own.foot, at[i])) return nullptr;
    const bool secondIsFirst = vecDot(at[1] - at[0], own.away) > 0;
    return std::move(sides[secondIsFirst == first]);
}

std::vector<XYZ> fitTwo(const Arm& own, const Arm& other, WallJoinType type, bool ownIsFirst) {
    if (type == WallJoinType::Mitre) {
        std::vector<XYZ> points(2);
        for (const bool left : {true, false})
            if (!meet(own.side(left).get(), other.side(!left).get(), own.foot, points[!left])) return {};
        return points;
    }
    std::vector<XYZ> points = cutAlong(own, pickSide(own, *other.line, other.halfWidth, !ownIsFirst).get());
    if (type == WallJoinType::SquaredOff && ownIsFirst && !points.empty()) {
        const double reach = std::min(vecDot(points[0], own.away), vecDot(points[1], own.away));
        for (XYZ& p : points) p -= own.away * (vecDot(p, own.away) - reach);
    }
    return points;
}

// Each wall shares a corner with its neighbour on either side, and all of them the middle.
std::vector<XYZ> fitMany(const Arm& own, const std::vector<Arm>& others) {
    const auto turn = [&](const Arm& arm) { return vecAngle(own.away, arm.away, {0, 0, 1}); };
    const auto [right, left] = std::minmax_element(others.begin(), others.end(), [&](const Arm& a, const Arm& b) { return turn(a) > turn(b); });
    XYZ middle = own.foot, leftCorner, rightCorner;
    for (const Arm& arm : others) middle += arm.foot;
    middle *= 1. / static_cast<double>(others.size() + 1);
    // Neighbours in one line with this wall have no corner with it.
    const auto corner = [&](const Arm& neighbour, bool isLeft, XYZ& point) {
        if (vecsAreParallel(own.away, neighbour.away)) {
            const std::unique_ptr<GCurve> side = own.side(isLeft);
            if (side) point = side->getEnd(own.isStart ? 0 : 1);
            return side != nullptr;
        }
        return meet(own.side(isLeft).get(), neighbour.side(!isLeft).get(), own.foot, point);
    };
    if (!corner(*left, true, leftCorner) || !corner(*right, false, rightCorner)) return {};
    return {leftCorner, middle, rightCorner};
}

// The parameter of the nearest place, also before the curve's start and after its end.
double paramAt(const GCurve& curve, const XYZ& point) {
    double t = 0;
    curve.projectPoint(point, t);
    const bool isRound = curve.curveType() == CurveType::Arc || curve.curveType() == CurveType::Ellipse;
    return isRound ? putInRange(t, (curve.getEndParam(0) + curve.getEndParam(1)) / 2, 2 * kPi) : t;
}

XYZ leftOf(const XYZ& tangent) { return vecCross({0, 0, 1}, tangent); }

}  // namespace

VWall::EndOutline VWall::getSquareEnd(int end) const {
    const CurvePoint at = getCurve_()->evaluate(end, true);
    const XYZ toLeft = leftOf(at.tangent) * (getWidth() / 2);
    return {at.point + toLeft, at.point - toLeft};
}

VWall::EndOutline VWall::getEndOutline(int end) const {
    if (!keptEnds_[end].empty()) {
        const CurvePoint at = getCurve_()->evaluate(end, true);
        EndOutline kept;
        for (const UV p : keptEnds_[end]) kept.push_back(at.point + at.tangent * (end == 0 ? -p.u : p.u) + leftOf(at.tangent) * (p.v * getWidth() / 2));
        return kept;
    }
    if (joins_[end].isEmpty() || !getDocument()) return getSquareEnd(end);

    const Arm own(*this, end);
    std::vector<Arm> others;
    const VWall* passing = nullptr;
    bool isFirst = false;
    for (const WallEnd& at : joins_[end].ends) {
        const auto* wall = getDocument()->getElementAs<VWall>(at.wallId);
        if (wall == this && at.end == end) isFirst = others.empty();
        else if (wall && at.end < 0) passing = wall;
        else if (wall) others.emplace_back(*wall, at.end);
    }
    EndOutline outline;
    if (passing) outline = cutAlong(own, pickSide(own, *passing->getCurve_(), passing->getWidth() / 2, true).get());
    else if (others.size() == 1) outline = fitTwo(own, others[0], joins_[end].type, isFirst);
    else if (others.size() > 1) outline = fitMany(own, others);

    const auto isFar = [&](const XYZ& p) { return !(vecDist(p, own.foot) <= kLongestTip * std::max(own.halfWidth, passing ? passing->getWidth() / 2 : own.halfWidth)); };
    if (outline.empty() || std::any_of(outline.begin(), outline.end(), isFar)) return getSquareEnd(end);
    if (end == 1) std::reverse(outline.begin(), outline.end());
    return outline;
}

std::array<VWall::EndOutline, 2> VWall::getEndOutlines() const {
    std::array<EndOutline, 2> ends{getEndOutline(0), getEndOutline(1)};
    // Fitted ends of a very short wall may cross.
    const GCurve& line = *getCurve_();
    const bool crosses = paramAt(line, ends[0].front()) >= paramAt(line, ends[1].front()) || paramAt(line, ends[0].back()) >= paramAt(line, ends[1].back());
    return crosses ? std::array<EndOutline, 2>{getSquareEnd(0), getSquareEnd(1)} : ends;
}

CurveLoop VWall::getFootprint() const {
    CurveLoop footprint;
    const std::array<EndOutline, 2> ends = getEndOutlines();
    const auto addSide = [&](double toRight, const XYZ& from, const XYZ& to, bool forwards) {
        std::unique_ptr<GCurve> side = getCurve_()->offset(toRight);
        if (!side) return;
        side->boundCurve(paramAt(*side, forwards ? from : to), paramAt(*side, forwards ? to : from));
        if (!forwards) side->flip();
        footprint.append(std::move(side));
    };
    const auto addEnd = [&](const EndOutline& points, bool toLeft) {
        for (std::size_t i = 1; i < points.size(); ++i) {
            const std::size_t n = points.size();
            footprint.append(toLeft ? GLine(points[n - i], points[n - i - 1]) : GLine(points[i - 1], points[i]));
        }
    };
    addSide(getWidth() / 2, ends[0].back(), ends[1].back(), true);
    addEnd(ends[1], true);
    addSide(-getWidth() / 2, ends[1].front(), ends[0].front(), false);
    addEnd(ends[0], false);
    return footprint;
}

std::unique_ptr<GCurve> VWall::getTrimmedCurve_() const {
    std::unique_ptr<GCurve> line = getCurve_()->copy();
    const std::array<EndOutline, 2> ends = getEndOutlines();
    double t[2];
    for (int end : {0, 1}) {
        const EndOutline& points = ends[end];
        t[end] = paramAt(*line, (points[(points.size() - 1) / 2] + points[points.size() / 2]) * 0.5);
    }
    line->boundCurve(t[0], t[1]);
    return line;
}

// --- ends that are given ---------------------------------------------------------------------------------

Err VWall::keepEndsOf(const CurveLoop& outline) {
    CurveLoop loop(outline);
    if (loop.isOpen() || !loop.isValid()) return 1;
    if (!loop.isCCW({0, 0, 1})) loop.flip();

    // Which side of the wall a curve runs along, as the right (0) or the left (1), or -1 for a curve at an end.
    const GCurve& line = *getCurve_();
    const auto sideOf = [&](const GCurve& curve) {
        int side = -1;
        for (const double share : {0., 0.5, 1.}) {
            const XYZ p = curve.evaluate(share, true).point;
            const CurvePoint at = line.evaluate(paramAt(line, {p.x, p.y, line.getEnd(0).z}));
            const double toLeft = vecDot(p - at.point, leftOf(at.tangent));
            if (std::abs(std::abs(toLeft) - getWidth() / 2) > kVertexTolerance) return -1;
            if (const int here = toLeft > 0; share == 0) side = here;
            else if (here != side) return -1;
        }
        return side;
    };
    std::vector<int> sides;
    for (const GCurve& curve : loop) sides.push_back(sideOf(curve));
    // Start with the right side.
    const int count = loop.numCurves();
    int first = 0;
    while (first < count && !(sides[first] == 0 && sides[(first + count - 1) % count] != 0)) ++first;
    if (first == count) return 1;
    loop.shiftCurves(first);
    std::rotate(sides.begin(), sides.begin() + first, sides.end());

    // Right side, end, left side, start.
    std::array<Panel::End, 2> kept;
    const auto keep = [&](int end, const XYZ& p) {
        const CurvePoint at = line.evaluate(end, true);
        kept[end].push_back({vecDot(p - at.point, at.tangent) * (end == 0 ? -1 : 1), vecDot(p - at.point, leftOf(at.tangent)) / (getWidth() / 2)});
    };
    int i = 0;
    for (const int end : {1, 0}) {
        while (i < count && sides[i] == 1 - end) ++i;
        if (i == count) return 1;
        keep(end, loop[i].getEnd(0));
        for (; i < count && sides[i] < 0; ++i) {
            if (loop[i].curveType() != CurveType::Line) return 1;
            keep(end, loop[i].getEnd(1));
        }
    }
    if (i != count || kept[0].size() < 2 || kept[1].size() < 2) return 1;
    std::reverse(kept[1].begin(), kept[1].end());
    change();
    keptEnds_ = std::move(kept);
    return 0;
}

// --- joints ----------------------------------------------------------------------------------------------

void VWall::setJoin(int end, WallJoin join) {
    change();
    joins_[end] = std::move(join);
}

std::vector<WallEnd> VWall::getWallsAtControlJoin_(int end) const {
    std::vector<WallEnd> others = joins_[end].ends;
    std::erase_if(others, [&](const WallEnd& at) { return at == WallEnd{getId(), end} || !getDocument() || !getDocument()->getElement(at.wallId); });
    return others;
}

void VWall::addShapeSteps(GeomStepList& steps) const {
    for (const int end : {0, 1}) {
        const std::vector<WallEnd> others = getWallsAtControlJoin_(end);
        const bool isKeptSquare = keptEnds_[end].size() == 2 && std::abs(keptEnds_[end][0].u - keptEnds_[end][1].u) <= kVertexTolerance;
        if (!others.empty()) steps.add({GeomStep::JoinEnd, others.front().wallId});
        else if (!keptEnds_[end].empty() && !isKeptSquare) steps.add({GeomStep::JoinEnd});
    }
}
