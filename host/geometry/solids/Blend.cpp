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
    int bestShift = 0;
    double smallestSum = std::numeric_limits<double>::infinity();
    for (int shift = 0; shift < count; ++shift) {
        double sum = 0;
        for (int i = 0; i < count && sum < smallestSum; ++i)
            sum += vecDist(loop[i].getEnd(0) + offset, shifted[(i + shift) % count].getEnd(0));
        if (sum < smallestSum) smallestSum = sum, bestShift = shift;
    }
    shifted.shiftCurves(bestShift);
}

// Returns the volume between parallel ends. The area of a cross-section is a quadratic function of its height, for
// which Simpson's rule is exact.
double findVolume(const CurveLoop& bottom, const CurveLoop& top, const XYZ& normal, double height) {
    const XYZ origin = bottom.first()->getEnd(0);
    double middleArea = 0;
    for (int i = 0; i < bottom.numCurves(); ++i) {
        const GCurve &a = bottom[i], &b = top[i];
        const double rangeA = a.getEndParam(1) - a.getEndParam(0), rangeB = b.getEndParam(1) - b.getEndParam(0);
        middleArea += integrate([&](double t) {
            const double paramA = a.getEndParam(0) + t * rangeA, paramB = b.getEndParam(0) + t * rangeB;
            const XYZ point = (a.pointAt(paramA) + b.pointAt(paramB)) * 0.5 - origin;
            const XYZ derivative = (a.derivativeAt(paramA) * rangeA + b.derivativeAt(paramB) * rangeB) * 0.5;
            return vecDot(vecCross(point, derivative), normal) / 2;
        });
    }
    const double bottomArea = vecDot(bottom.getAreaVector(), normal), topArea = vecDot(top.getAreaVector(), normal);
    return height * (bottomArea + 4 * middleArea + topArea) / 6;
}

}    // namespace

Err createBlendedSolid(const CurveLoop& bottom, const CurveLoop& top, Geometry& solid, int madeByElement) {
    Plane bottomPlane, topPlane;
    if (!bottom.isValid() || !top.isValid() || bottom.isOpen() || top.isOpen() || bottom.getPlane(bottomPlane) ||
        top.getPlane(topPlane))
        return kSolidBadInput;
    SkinPlan plan{{{splitForEdges(bottom)}, {splitForEdges(top)}}, {SkinLeg()}};
    CurveLoop &from = plan.stations[0][0], &to = plan.stations[1][0];
    if (from.numCurves() != to.numCurves()) return kSolidBadInput;

    // Both loops must run counter-clockwise about the direction from the bottom to the top.
    const auto reverse = [](CurveLoop& loop, Plane& plane) {
        loop.flip();
        plane = {plane.getXVec(), -plane.getYVec(), -plane.getNorm(), plane.getOrigin()};
    };
    const bool isBottomReversed = bottomPlane.signedDistance(
        topPlane.getOrigin())<0, isTopReversed = topPlane.signedDistance(bottomPlane.getOrigin())> 0;
    if (isBottomReversed) reverse(from, bottomPlane);
    if (isTopReversed) reverse(to, topPlane);
    // If the loops ran in opposite directions, their curves don't correspond.
    if (isBottomReversed != isTopReversed) shiftToNearest(from, to);
    // Neither end may cross or touch the plane of the other one.
    Plane flippedTop(topPlane.getXVec(), -topPlane.getYVec(), -topPlane.getNorm(), topPlane.getOrigin());
    if (!isBeyond(to, bottomPlane) || !isBeyond(from, flippedTop)) return kSolidBadInput;

    if (bottomPlane.isParallelTo(topPlane)) {
        plan.volume = findVolume(from, to, bottomPlane.getNorm(), bottomPlane.signedDistance(topPlane.getOrigin()));
        if (!(plan.volume > 0)) return kSolidFailed;
    }
    return makeSkin(plan, solid, madeByElement) ? kSolidFailed : kSolidOk;
}
