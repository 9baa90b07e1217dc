// Intersects curves with curves, and planes with lines and other planes. Also projects curves onto planes.
#include <algorithm>

#include "host/geometry/curves/GSplines.h"

namespace {

// Converts a parameter so that 0 is the start of the curve, and 1 its end. Parameters on unbound lines stay unchanged.
double normalize(const GCurve& curve, double parameter) {
    // Bound curves can have any parameter range: with ends 2 and 6, parameter 5 becomes 0.75, and
    // 7 becomes 1.25, beyond the end. The test for equal ends also prevents a division by zero.
    const double start = curve.getEndParam(0), end = curve.getEndParam(1);
    return end != start ? (parameter - start) / (end - start) : parameter;
}

// Collects the intersections of two curves as parameters on both.
class Intersections {
public:
    // Keeps references to both curves, so they must outlive this object.
    Intersections(const GCurve& a, const GCurve& b, bool beyondEnds) : a_(a), b_(b), beyondEnds_(beyondEnds) {}

    // Takes candidates from calculations that treat lines as endless and arcs as full circles. A
    // point counts only if locate() finds it on both curves, which is where points beyond the ends
    // drop out. Points within kVertexTolerance of an earlier one are skipped, so a crossing found
    // twice is reported once.
    void add(const XYZ& point) {
        double paramOnA = 0, paramOnB = 0;
        if (!locate(a_, point, paramOnA) || !locate(b_, point, paramOnB)) return;
        for (const XYZ& other : points_)
            if (vecDist(other, point) <= kVertexTolerance) return;
        points_.push_back(point);
        // Both lists grow together: entry k of each describes the same intersection.
        paramsOnA_.push_back(normalize(a_, paramOnA));
        paramsOnB_.push_back(normalize(b_, paramOnB));
    }

    CurveMeeting moveParametersTo(std::vector<double>& paramsOnA, std::vector<double>& paramsOnB) {
        paramsOnA = std::move(paramsOnA_);
        paramsOnB = std::move(paramsOnB_);
        return paramsOnA.empty() ? CurveMeeting::None : CurveMeeting::Point;
    }

private:
    bool locate(const GCurve& curve, const XYZ& point, double& parameter) const {
        double distance = 0;
        // Curve types after Ellipse are never extended, even with beyondEnds_. For them the
        // closest point on the curve decides, as it does for all curves if the ends count.
        if (!beyondEnds_ || curve.curveType() > CurveType::Ellipse)
            return !curve.closestPoint(point, parameter, &distance) && distance <= kVertexTolerance;
        if (curve.projectPoint(point, parameter)) return false;
        if (curve.curveType() != CurveType::Line) {
            const double start = curve.getEndParam(0), end = curve.getEndParam(1);
            // Angles a full turn apart give the same point. The parameter is moved by whole turns
            // relative to the middle of the curve, because normalize() would otherwise turn the
            // extra turn into a fraction far from the curve.
            parameter = putInRange(parameter, (start + end) / 2, 2 * kPi);
        }
        // The projection of a point exists even if the point is far from the curve, so the
        // distance still has to be tested.
        return vecDist(curve.pointAt(parameter), point) <= kVertexTolerance;
    }

    const GCurve &a_, &b_;
    const bool beyondEnds_;
    std::vector<XYZ> points_;
    std::vector<double> paramsOnA_, paramsOnB_;
};

bool isArc(const GCurve& curve) { return curve.curveType() == CurveType::Arc; }

// Whether a line lies in the plane of an arc.
bool liesInPlaneOf(const GArc& arc, const XYZ& point, const XYZ& direction) {
    // The offset of the point is a length and is held against kVertexTolerance. The direction is
    // held against kTolerance, which for a unit vector limits the sine of its angle to the plane.
    const XYZ normal = arc.getNorm();
    return std::abs(vecDot(point - arc.getCenter(), normal)) <= kVertexTolerance &&
           std::abs(vecDot(direction, normal)) <= kTolerance;
}

void intersectLineAndArc(const GLine& line, const GArc& arc, Intersections& intersections) {
    // The foot is the point on the endless line nearest to the centre. The intersections lie half
    // a chord to either side of it: with radius 5 and distance 3, half the chord is 4.
    const XYZ foot =
        line.getOrigin() + line.getDirection() * vecDot(arc.getCenter() - line.getOrigin(), line.getDirection());
    const double distance = vecDist(foot, arc.getCenter()), radius = arc.getRadius();
    if (distance > radius + kVertexTolerance) return;
    // The distance may exceed the radius by up to kVertexTolerance, which would make the root
    // negative without the limit of 0.
    const double halfChord = std::sqrt(std::max(0., radius * radius - distance * distance));
    // If the two intersections almost coincide, the line is tangent.
    if (halfChord <= kVertexTolerance) return intersections.add(foot);
    intersections.add(foot - line.getDirection() * halfChord);
    intersections.add(foot + line.getDirection() * halfChord);
}

void intersectArcs(const GArc& a, const GArc& b, Intersections& intersections) {
    XYZ toB = b.getCenter() - a.getCenter();
    double distance = 0;
    // Turns toB into a unit vector and stores its former length. Concentric arcs stop here, before
    // the division by the distance.
    if (vecUnit(toB, &distance)) return;
    const double ra = a.getRadius(), rb = b.getRadius();
    // The circles are too far apart, or one lies inside the other without touching it.
    if (distance > ra + rb + kVertexTolerance || distance < std::abs(ra - rb) - kVertexTolerance) return;
    // The foot is where the line between the centres crosses the common chord. With radii 5 and 3
    // and centres 4 apart, it is (16 + 25 - 9) / 8 = 4 from the centre of a, and half the chord is
    // 3.
    const double footDistance = (distance * distance + ra * ra - rb * rb) / (2 * distance);
    const double halfChord = std::sqrt(std::max(0., ra * ra - footDistance * footDistance));
    const XYZ foot = a.getCenter() + toB * footDistance, sideways = vecCross(a.getNorm(), toB);
    if (halfChord <= kVertexTolerance) return intersections.add(foot);
    intersections.add(foot - sideways * halfChord);
    intersections.add(foot + sideways * halfChord);
}

// Adds the point at which two line segments cross. They may pass each other at a distance of up to kVertexTolerance.
void intersectSegments(const XYZ& a0, const XYZ& a1, const XYZ& b0, const XYZ& b1, Intersections& intersections) {
    // s and t are the fractions along a and b at which the endless lines come closest. For a from
    // (0, 0, 0) to (4, 0, 0) and b from (1, -1, 0) to (1, 1, 0), n is (0, 0, 8), s = 16 / 64 =
    // 0.25 and t = 32 / 64 = 0.5, so both give (1, 0, 0).
    const XYZ u = a1 - a0, v = b1 - b0, w = b0 - a0, n = vecCross(u, v);
    const double squaredLength = vecDot(n, n);
    // Parallel segments and those without length have no single crossing. The negated comparison
    // also rejects NaN.
    if (!(squaredLength > 0)) return;
    const double s = vecDot(vecCross(w, v), n) / squaredLength, t = vecDot(vecCross(w, u), n) / squaredLength;
    // A fraction of the segment's length. It keeps crossings at the joint of two segments from
    // slipping between them through rounding; if both segments report one, add() drops the second.
    constexpr double kSlack = 1e-6;
    if (s < -kSlack || s > 1 + kSlack || t < -kSlack || t > 1 + kSlack) return;
    if (const XYZ p = a0 + u * s, q = b0 + v * t; vecDist(p, q) <= kVertexTolerance) intersections.add((p + q) * 0.5);
}

void intersectAsPolylines(const GCurve& a, const GCurve& b, Intersections& intersections) {
    // Tests each segment of one curve against each of the other, so the cost grows with the
    // product of their numbers. The crossings lie on chords, but add() measures them against the
    // curves themselves and takes the parameters from there.
    const std::vector<XYZ> pointsOnA = a.evaluateTessPnts(), pointsOnB = b.evaluateTessPnts();
    for (std::size_t i = 1; i < pointsOnA.size(); ++i)
        for (std::size_t j = 1; j < pointsOnB.size(); ++j)
            intersectSegments(pointsOnA[i - 1], pointsOnA[i], pointsOnB[j - 1], pointsOnB[j], intersections);
}

}    // namespace

CurveMeeting intersectCurves(const GCurve& a, const GCurve& b, std::vector<double>& paramsOnA,
                             std::vector<double>& paramsOnB, bool beyondEnds) {
    // Cleared first, so both lists are empty if the curves overlap or don't meet.
    paramsOnA.clear();
    paramsOnB.clear();
    // Must come first, because curves that share a stretch have no finite list of intersections.
    if (curvesOverlap(a, b)) return CurveMeeting::Overlap;
    Intersections intersections(a, b, beyondEnds);
    const bool isLineA = a.curveType() == CurveType::Line, isLineB = b.curveType() == CurveType::Line;
    if (isLineA && isLineB) {
        XYZ point;
        double distance = 0;
        if (!lineXline(static_cast<const GLine&>(a), static_cast<const GLine&>(b), point, &distance) &&
            distance <= kVertexTolerance)
            intersections.add(point);
        // Parallel lines may still touch end to end.
        else if (vecsAreParallel(static_cast<const GLine&>(a).getDirection(),
                                 static_cast<const GLine&>(b).getDirection()))
            for (int end : {0, 1}) intersections.add(b.getEnd(end));
    } else if (isLineA && isArc(b) && liesInPlaneOf(static_cast<const GArc&>(b), a.getEnd(0), a.derivativeAt(0))) {
        intersectLineAndArc(static_cast<const GLine&>(a), static_cast<const GArc&>(b), intersections);
    } else if (isArc(a) && isLineB && liesInPlaneOf(static_cast<const GArc&>(a), b.getEnd(0), b.derivativeAt(0))) {
        // Only the arguments are swapped. The collector still knows which curve is a, so the
        // parameters end up in the right lists.
        intersectLineAndArc(static_cast<const GLine&>(b), static_cast<const GArc&>(a), intersections);
    } else if (const auto* arcA = dynamic_cast<const GArc*>(&a), *arcB = dynamic_cast<const GArc*>(&b);
               arcA && arcB && liesInPlaneOf(*arcA, arcB->getCenter(), arcB->getXVec()) &&
               liesInPlaneOf(*arcA, arcB->getCenter(), arcB->getYVec())) {
        intersectArcs(*arcA, *arcB, intersections);
    } else {
        intersectAsPolylines(a, b, intersections);
    }
    return intersections.moveParametersTo(paramsOnA, paramsOnB);
}

bool curvesOverlap(const GCurve& a, const GCurve& b, double tolerance) {
    // Lines, arcs and ellipses can only begin or stop overlapping at an end of one of them. Between two such ends,
    // testing three points is enough, because different curves hardly ever meet at all of them.
    std::vector<double> params{a.getEndParam(0), a.getEndParam(1)};
    // An unbound line has no ends of its own, so only the ends of b divide it.
    if (!a.isBound() && a.curveType() == CurveType::Line) params.clear();
    for (int end : {0, 1}) {
        double t = 0, distance = 0;
        // Only ends of b that lie on a divide it. If a runs from 0 to 10 and b covers 4 to 12 on
        // the same line, the stretches are 0 to 4 and 4 to 10, and the second is tested at 7, 5.5
        // and 8.8.
        if (a.closestPoint(b.getEnd(end), t, &distance) == 0 && distance <= tolerance) params.push_back(t);
    }
    std::sort(params.begin(), params.end());
    for (std::size_t i = 1; i < params.size(); ++i) {
        const double from = params[i - 1], to = params[i];
        // Skips stretches between coinciding ends, so curves that merely touch end to end don't
        // overlap.
        if (!(a.lengthBetween(from, to) > tolerance)) continue;
        const auto isOnBoth = [&](double fraction) {
            double t = 0, distance = 0;
            return b.closestPoint(a.pointAt(from + (to - from) * fraction), t, &distance) == 0 && distance <= tolerance;
        };
        // 0.25 and 0.8 don't mirror each other about the middle, so curves that cross
        // symmetrically don't pass by accident.
        if (isOnBoth(0.5) && isOnBoth(0.25) && isOnBoth(0.8)) return true;
    }
    return false;
}

Err lineXline(const GLine& a, const GLine& b, XYZ& pointOnA, double* distance) {
    // Ignores the ends of both lines. If a is the x axis and b runs along y through (3, 5, 2), n
    // is (0, 0, 1), the point on a is (3, 0, 0) and the distance is 2.
    const XYZ n = vecCross(a.getDirection(), b.getDirection()), toB = b.getOrigin() - a.getOrigin();
    const double squaredLength = vecDot(n, n);
    if (!(squaredLength > kTolerance * kTolerance)) return 1;
    pointOnA = a.pointAt(vecDot(vecCross(toB, b.getDirection()), n) / squaredLength);
    if (distance) *distance = std::abs(vecDot(toB, n)) / std::sqrt(squaredLength);
    return 0;
}

std::unique_ptr<GCurve> projectCurveOnToPlane(const GCurve& curve, const Plane& plane) {
    return projectCurveOnToPlane(curve, plane, plane.getNorm());
}

std::unique_ptr<GCurve> projectCurveOnToPlane(const GCurve& curve, const Plane& plane, const XYZ& direction) {
    Trf projection;
    // Callers must check for null, which also results if the curve can't be transformed.
    if (plane.getProjection(direction, projection)) return nullptr;
    return curve.transformed(projection);
}

Err intersectPlaneWithLine(const Plane& plane, const XYZ& point, const XYZ& direction, XYZ& intersection) {
    const double alongNormal = vecDot(direction, plane.getNorm());
    // Scaled by the length of the direction, so that it needn't be a unit vector.
    if (!(std::abs(alongNormal) > kTolerance * vecLength(direction))) return 1;
    // For the plane z = 0, point (0, 0, 6) and direction (1, 0, -2), the factor is 6 / -2 = -3,
    // which gives (3, 0, 0).
    intersection = point - direction * (plane.signedDistance(point) / alongNormal);
    return 0;
}

Err intersect2Planes(const Plane& a, const Plane& b, std::unique_ptr<GLine>& line) {
    const XYZ direction = vecCross(a.getNorm(), b.getNorm());
    XYZ point;
    // The cross product lies in plane a, at right angles to the common line. Going along it from
    // the origin of a until b is reached gives a point in both planes.
    if (vecIsNull(direction) || intersectPlaneWithLine(b, a.getOrigin(), vecCross(direction, a.getNorm()), point))
        return 1;
    line = std::make_unique<GLine>(false, point, direction);
    return 0;
}
