// Creates blends: solids whose sides consist of straight lines between two profiles.
#include "host/geometry/solids/Profile.h"
#include "host/geometry/solids/Skin.h"
#include "host/geometry/solids/Solids.h"

namespace {

// Whether all of the loop lies on the side that the plane's normal points to.
bool isBeyond(const CurveLoop& loop, const Plane& plane) {
    for (const XYZ& p : loop.tessellate())
        if (!(plane.signedDistance(p) > kVertexTolerance)) return false;
    return true;
}

// Chooses the first curve of `shifted` so that corresponding corners would be as near as possible if the centres of
// both loops coincided.
void shiftToNearest(const CurveLoop& loop, CurveLoop& shifted) {
    const int count = loop.numCurves();
    const XYZ offset = shifted.getBBox().getCenter() - loop.getBBox().getCenter();
    int best = 0;
    double smallestSum = std::numeric_limits<double>::infinity();
    for (int shift = 0; shift < count; ++shift) {
        double sum = 0;
        for (int i = 0; i < count && sum < smallestSum; ++i)
            sum += vecDist(loop[i].getEnd(0) + offset, shifted[(i + shift) % count].getEnd(0));
        if (sum < smallestSum) smallestSum = sum, best = shift;
    }
    shifted.shiftCurves(best);
}

// Returns the volume between parallel ends. The area of a cross-section is a quadratic function of its height, for
// which Simpson's rule is exact.
double findVolume(const CurveLoop& bottom, const CurveLoop& top, const XYZ& normal, double height) {
    const XYZ from = bottom.first()->getEnd(0);
    double middle = 0;
    for (int i = 0; i < bottom.numCurves(); ++i) {
        const GCurve &a = bottom[i], &b = top[i];
        const double lengthA = a.getEndParam(1) - a.getEndParam(0), lengthB = b.getEndParam(1) - b.getEndParam(0);
        middle += integrate([&](double t) {
            const double onA = a.getEndParam(0) + t * lengthA, onB = b.getEndParam(0) + t * lengthB;
            const XYZ point = (a.pointAt(onA) + b.pointAt(onB)) * 0.5 - from;
            const XYZ step = (a.derivativeAt(onA) * lengthA + b.derivativeAt(onB) * lengthB) * 0.5;
            return vecDot(vecCross(point, step), normal) / 2;
        });
    }
    const double low = vecDot(bottom.getAreaVector(), normal), high = vecDot(top.getAreaVector(), normal);
    return height * (low + 4 * middle + high) / 6;
}

}    // namespace

Err createBlendedSolid(const CurveLoop& bottom, const CurveLoop& top, Geometry& solid, int madeBy) {
    Plane low, high;
    if (!bottom.isValid() || !top.isValid() || bottom.isOpen() || top.isOpen() || bottom.getPlane(low) ||
        top.getPlane(high))
        return kSolidBadInput;
    SkinPlan plan{{{splitForEdges(bottom)}, {splitForEdges(top)}}, {SkinLeg()}};
    CurveLoop &from = plan.stations[0][0], &to = plan.stations[1][0];
    if (from.numCurves() != to.numCurves()) return kSolidBadInput;

    // Both loops must run counter-clockwise about the direction from the bottom to the top.
    const auto reverse = [](CurveLoop& loop, Plane& plane) {
        loop.flip();
        plane = {plane.getXVec(), -plane.getYVec(), -plane.getNorm(), plane.getOrigin()};
    };
    const bool isLowReversed =
        low.signedDistance(high.getOrigin())<0, isHighReversed = high.signedDistance(low.getOrigin())> 0;
    if (isLowReversed) reverse(from, low);
    if (isHighReversed) reverse(to, high);
    // If the loops ran in opposite directions, their curves don't correspond.
    if (isLowReversed != isHighReversed) shiftToNearest(from, to);
    // Neither end may cross or touch the plane of the other one.
    Plane flippedTop(high.getXVec(), -high.getYVec(), -high.getNorm(), high.getOrigin());
    if (!isBeyond(to, low) || !isBeyond(from, flippedTop)) return kSolidBadInput;

    if (low.isParallelTo(high)) {
        plan.volume = findVolume(from, to, low.getNorm(), low.signedDistance(high.getOrigin()));
        if (!(plan.volume > 0)) return kSolidFailed;
    }
    return makeSkin(plan, solid, madeBy) ? kSolidFailed : kSolidOk;
}
