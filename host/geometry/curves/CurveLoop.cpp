/*
 * Edits, repairs and measures chains of curves that the loop owns. Joints are taken from the order
 * of the curves, with one more from the last to the first if the loop is marked closed; editing
 * the list doesn't update that mark. Repairs that can fail work on a second loop and move it into
 * place at the end, so an error leaves the original as it was. Orientation, plane and the
 * rectangle test all rest on the area vector, which adds up what each curve sweeps as seen from
 * the start of the first one.
 */
#include "host/geometry/curves/CurveLoop.h"

#include <algorithm>

namespace {

// Finds a normal for points that enclose no area: perpendicular to the directions in which they extend farthest. Fails
// if they are collinear.
Err findNormal(const std::vector<XYZ>& points, XYZ& normal) {
    // The list must not be empty.
    const XYZ start = points.front();
    const auto findFarthest = [&](const auto& distance) {
        return *std::max_element(points.begin(), points.end(),
                                 [&](const XYZ& a, const XYZ& b) { return distance(a) < distance(b); });
    };
    // The farthest point from the start gives the most accurate direction. If all points coincide,
    // it has no length, and vecUnit fails.
    XYZ direction = findFarthest([&](const XYZ& p) { return vecDist(p, start); }) - start;
    if (vecUnit(direction)) return 1;
    // The direction has unit length, so the length of the cross product is the distance from the
    // line through the start.
    const auto getDistance = [&](const XYZ& p) { return vecLength(vecCross(direction, p - start)); };
    const XYZ corner = findFarthest(getDistance);
    if (getDistance(corner) <= kVertexTolerance) return 1;
    normal = vecCross(direction, corner - start);
    return vecUnit(normal);
}

}    // namespace

CurveLoop::CurveLoop(const CurveLoop& other) : open_(other.open_) {
    curves_.reserve(other.curves_.size());
    for (const GCurve& curve : other) curves_.push_back(curve.copy());
}

// The copy is a temporary, so this calls the move assignment and not itself. It is complete before
// the old curves go, which makes assigning a loop to itself harmless.
CurveLoop& CurveLoop::operator=(const CurveLoop& other) { return *this = CurveLoop(other); }

CurveLoop CurveLoop::polygon(std::span<const XYZ> points) {
    CurveLoop loop;
    // The remainder leads the last side back to the first point. Without points, the result is an
    // empty loop that is marked closed.
    for (std::size_t i = 0; i < points.size(); ++i)
        loop.append(std::make_unique<GLine>(points[i], points[(i + 1) % points.size()], static_cast<int>(i)));
    return loop;
}

void CurveLoop::insertAfter(int index, std::unique_ptr<GCurve> curve) {
    // The index isn't checked: it must be from -1 to the last curve.
    curves_.insert(curves_.begin() + index + 1, std::move(curve));
}

std::unique_ptr<GCurve> CurveLoop::removeCurveFromLoop(int index) {
    // The caller takes ownership. The neighbours aren't joined, and the loop stays marked open or
    // closed as before.
    std::unique_ptr<GCurve> curve = std::move(curves_[index]);
    curves_.erase(curves_.begin() + index);
    return curve;
}

void CurveLoop::shiftCurves(int by) {
    if (isEmpty()) return;
    const int count = numCurves();
    // Handles negative and large shifts: with 4 curves, -1 becomes (-1 + 4) % 4 = 3, so the last
    // curve comes first. An empty loop has to return earlier, because the remainder by 0 is
    // undefined.
    std::rotate(curves_.begin(), curves_.begin() + ((by % count) + count) % count, curves_.end());
}

void CurveLoop::updateCurveLoopOpenStatus() {
    // A single full circle ends where it starts, and so counts as closed.
    open_ = isEmpty() || (vecDist(last()->getEnd(1), first()->getEnd(0)) > kVertexTolerance);
}

bool CurveLoop::isContinuousWithinTolerance(double tolerance) const {
    for (int i = 0; i < numCurves(); ++i) {
        if (open_ && i + 1 == numCurves()) break;
        // In a closed loop, the last curve is compared with the first. A single curve is compared
        // with itself.
        const GCurve& next = (*this)[(i + 1) % numCurves()];
        if (!(vecDist((*this)[i].getEnd(1), next.getEnd(0)) <= tolerance)) return false;
    }
    return !isEmpty();
}

bool CurveLoop::isValid() const {
    return isContinuousWithinTolerance() && std::none_of(begin(), end(), [](const GCurve& curve) {
               return !vecIsFinite(curve.getEnd(0)) || !vecIsFinite(curve.getEnd(1)) || curve.isTooShort();
           });
}

void CurveLoop::flip() {
    // Both steps are needed: reversing only the order, or only the curves, would break the joints.
    std::reverse(curves_.begin(), curves_.end());
    for (GCurve& curve : *this) curve.flip();
}

void CurveLoop::move(const XYZ& by) {
    for (GCurve& curve : *this) curve.move(by);
}

Err CurveLoop::transform(const Trf& trf) {
    std::vector<std::unique_ptr<GCurve>> transformed;
    // The old curves are replaced only after all have been transformed.
    for (const GCurve& curve : *this)
        if (transformed.push_back(curve.transformed(trf)); !transformed.back()) return 1;
    curves_ = std::move(transformed);
    return 0;
}

std::unique_ptr<CurveLoop> CurveLoop::transformLoop(const Trf& trf) const {
    std::unique_ptr<CurveLoop> loop = copy();
    return loop->transform(trf) == 0 ? std::move(loop) : nullptr;
}

Err CurveLoop::flipCurvesToMakeContinuous() {
    const auto isNear = [](const XYZ& a, const XYZ& b) { return vecDist(a, b) <= kVertexTolerance; };
    // For ends 0-1, 2-1, 2-3, the second curve is flipped to 1-2, and the third then fits. Each
    // curve is compared with the one before it as already flipped, so the order of the steps
    // matters.
    CurveLoop chain(*this);
    for (int i = 1; i < numCurves(); ++i) {
        GCurve &before = chain[i - 1], &curve = chain[i];
        // The direction of the first curve follows from the second one.
        if (i == 1 && (isNear(before.getEnd(0), curve.getEnd(0)) || isNear(before.getEnd(0), curve.getEnd(1))) &&
            !isNear(before.getEnd(1), curve.getEnd(0)) && !isNear(before.getEnd(1), curve.getEnd(1)))
            before.flip();
        // If both ends of a curve fit, such as those of a closed curve, it keeps its direction.
        if (isNear(before.getEnd(1), curve.getEnd(0))) continue;
        if (!isNear(before.getEnd(1), curve.getEnd(1))) return 1;
        curve.flip();
    }
    // The chain only ensures the joints between neighbours in the list. A closed loop must also
    // return to its start.
    if (!open_ && !chain.isContinuousWithinTolerance()) return 1;
    *this = std::move(chain);
    return 0;
}

Err CurveLoop::trimCurvesToNbrs() {
    CurveLoop trimmed(*this);
    // An open loop has no joint after its last curve, and a single closed curve has no neighbour.
    // For an empty open loop the number is -1, and nothing happens.
    const int numJoints = open_ ? numCurves() - 1 : numCurves() == 1 ? 0 : numCurves();
    for (int i = 0; i < numJoints; ++i) {
        GCurve &before = trimmed[i], &after = trimmed[(i + 1) % numCurves()];
        const XYZ end = before.getEnd(1), start = after.getEnd(0);
        if (vecDist(end, start) <= kVertexTolerance) continue;
        std::vector<double> paramsOnBefore, paramsOnAfter;
        // Looks beyond the ends, because a gap can only be closed by extending the curves.
        // Overlapping curves fail too, as they offer no single point.
        if (intersectCurves(before, after, paramsOnBefore, paramsOnAfter, true) != CurveMeeting::Point) return 1;
        // Arcs can meet twice: the intersection near the gap is the right one.
        std::size_t best = 0;
        const auto getDistanceToGap = [&](std::size_t k) {
            return vecDist(before.evaluate(paramsOnBefore[k], true).point, (end + start) * 0.5);
        };
        for (std::size_t k = 1; k < paramsOnBefore.size(); ++k)
            if (getDistanceToGap(k) < getDistanceToGap(best)) best = k;
        const auto getParameter = [](const GCurve& curve, double fraction) {
            // Turns the fraction back into the curve's own parameter. On a curve from 0 to 8, the
            // fraction 1.25 gives 10, which extends it by 2.
            return curve.getEndParam(0) + fraction * (curve.getEndParam(1) - curve.getEndParam(0));
        };
        const double newEnd = getParameter(before, paramsOnBefore[best]),
                     newStart = getParameter(after, paramsOnAfter[best]);
        // The cut must leave something of both curves. This uses the current ends, so in a closed
        // loop the last joint takes into account that the first curve may already be shortened at
        // its other end.
        if (!(newEnd > before.getEndParam(0)) || !(newStart < after.getEndParam(1))) return 1;
        before.setEndParam(1, newEnd);
        after.setEndParam(0, newStart);
    }
    *this = std::move(trimmed);
    return 0;
}

Err CurveLoop::aggregateAdjacentCurves() {
    CurveLoop merged(open_);
    const auto isContinuedBy = [](const GCurve& a, const GCurve& b) {
        // Compares only directions, and relies on the curves being connected. Lines that run back
        // over each other have opposite directions and stay separate.
        return a.curveType() == CurveType::Line && b.curveType() == CurveType::Line &&
               vecAlmostEqual(static_cast<const GLine&>(a).getDirection(), static_cast<const GLine&>(b).getDirection());
    };
    const auto extend = [](GCurve& line, const GCurve& next) {
        // Works because the parameter of a line measures length.
        line.setEndParam(1, line.getEndParam(1) + next.approxLength());
    };
    for (const GCurve& curve : *this) {
        if (!merged.isEmpty() && isContinuedBy(*merged.last(), curve)) extend(*merged.last(), curve);
        else merged.append(curve);
    }
    // If the loop starts in the middle of a side, that side is split between the last line and the
    // first. The last takes over the first, so the loop then starts at the next corner.
    if (!open_ && merged.numCurves() > 1 && isContinuedBy(*merged.last(), *merged.first())) {
        extend(*merged.last(), *merged.first());
        merged.removeCurveFromLoop(0);
    }
    // A closed loop that had only one curve from the start is still accepted.
    if (!open_ && merged.numCurves() < 2 && merged.numCurves() < numCurves()) return 1;
    *this = std::move(merged);
    return 0;
}

XYZ CurveLoop::getAreaVector() const {
    XYZ sum;
    if (!isEmpty()) {
        const XYZ from = first()->getEnd(0);    // far from the origin, rounding would swamp the area of a small loop
        // For a rectangle of 10 by 8, the two sides at the start sweep nothing and the others 40
        // each, 80 in all. An open loop is measured as if a straight line closed it, since such a
        // line would sweep nothing either.
        for (const GCurve& curve : *this) sum += curve.sweptArea(from);
    }
    return sum;
}

Err CurveLoop::getPlane(Plane& plane, bool* notUnique) const {
    if (notUnique) *notUnique = false;
    if (isEmpty()) return 1;
    std::vector<XYZ> points = tessellate();
    if (std::any_of(points.begin(), points.end(), [](const XYZ& p) { return !vecIsFinite(p); })) return 1;

    const XYZ origin = first()->getEnd(0);
    const double extent = [&] {
        double farthest = 0;
        for (const XYZ& p : points) farthest = std::max(farthest, vecDist(p, origin));
        return farthest;
    }();
    XYZ normal = getAreaVector(), x;
    // The areas of a figure of eight cancel out.
    const bool hasArea = vecLength(normal) > kVertexTolerance * extent && vecUnit(normal) == 0;
    if (!hasArea && findNormal(points, normal)) {
        // All points are collinear, so any plane through the line will do.
        XYZ direction = first()->derivativeAt(first()->getEndParam(0));
        if (vecUnit(direction)) return 1;
        if (notUnique) *notUnique = true;
        // For a horizontal line, the horizontal plane is the obvious choice.
        normal = std::abs(direction.z) <= kTolerance ? XYZ(0, 0, 1) : vecAnyNormalTo(direction);
    }
    // A normal can be found for curves that aren't flat too, so each point is checked against it.
    for (const XYZ& p : points)
        if (std::abs(vecDot(p - origin, normal)) > kVertexTolerance) return 1;

    fixInaccurateDirection(normal);
    const auto line = std::find_if(begin(), end(), [](const GCurve& c) { return c.curveType() == CurveType::Line; });
    if (line != end()) x = static_cast<const GLine&>(*line).getDirection();
    // Removes any part along the normal, so that the axes are perpendicular. Without a line in the
    // loop, x is still zero here, vecUnit fails, and any perpendicular direction is used.
    x -= normal * vecDot(x, normal);
    if (vecUnit(x)) x = vecAnyNormalTo(normal);
    fixInaccurateDirection(x);
    plane = {x, vecCross(normal, x), normal, origin};
    return 0;
}

// Returns false for a loop without area, whichever way the normal points.
bool CurveLoop::isCCW(const XYZ& normal) const { return vecDot(getAreaVector(), normal) > 0; }

bool CurveLoop::isRectangular(const Plane& plane, UV& a, UV& b) const {
    // More than four lines are allowed, because a side may be divided.
    if (open_ || numCurves() < 4) return false;
    UV low{1e300, 1e300}, high{-1e300, -1e300};
    for (const GCurve& curve : *this) {
        const XYZ start = curve.getEnd(0);
        if (curve.curveType() != CurveType::Line || std::abs(plane.signedDistance(start)) > kVertexTolerance)
            return false;
        const XYZ side = curve.getEnd(1) - start;    // may be slightly oblique, because files round numbers
        // The smaller component must vanish, so each side follows one of the two axes.
        if (std::min(std::abs(vecDot(side, plane.getXVec())), std::abs(vecDot(side, plane.getYVec()))) >
            kVertexTolerance)
            return false;
        const UV at = plane.toUV(start);
        low = {std::min(low.u, at.u), std::min(low.v, at.v)};
        high = {std::max(high.u, at.u), std::max(high.v, at.v)};
    }
    // Sides along the axes form a rectangle if they fill their bounding box and go round it exactly once.
    const double width = high.u - low.u, height = high.v - low.v, length = exactLengthSlowlyComputed();
    // Both tests are needed. An outline of 10 by 8 with a notch of 4 by 3 in a corner also has the
    // length 36, but its area is 68 and not 80. Going round twice would double the length.
    if (std::abs(length - 2 * (width + height)) > kVertexTolerance ||
        std::abs(vecLength(getAreaVector()) - width * height) > kVertexTolerance * length)
        return false;
    a = low;
    b = high;
    return true;
}

double CurveLoop::exactLengthSlowlyComputed() const {
    double length = 0;
    for (const GCurve& curve : *this) length += curve.approxLength();
    return length;
}

BBox CurveLoop::getBBox() const {
    BBox box;
    // An empty loop gives an empty box.
    for (const GCurve& curve : *this) box.add(curve.getBBox());
    return box;
}

std::vector<XYZ> CurveLoop::tessellate(const TessEpsCntrl& control) const {
    std::vector<XYZ> points;
    points.reserve(curves_.size() + 1);
    for (const GCurve& curve : *this) {
        points.push_back(curve.getEnd(0));
        for (const double t : curve.tessParams(control)) points.push_back(curve.pointAt(t));
    }
    // In a closed loop, the end of the last curve is the first point again, so it is left out.
    if (open_ && !isEmpty()) points.push_back(last()->getEnd(1));
    return points;
}
