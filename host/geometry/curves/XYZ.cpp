#include "host/geometry/curves/XYZ.h"

#include <algorithm>

Err vecUnit(XYZ& v, double* formerLength) {
    const double length = vecLength(v);
    if (!(length > kTolerance) || !std::isfinite(length)) return 1;
    v = v / length;
    if (formerLength) *formerLength = length;
    return 0;
}

XYZ vecNormalized(XYZ v) {
    (void)vecUnit(v);    // leaves a zero vector unchanged
    return v;
}

double vecAngle(const XYZ& from, const XYZ& to) {
    // The arc cosine loses half the digits near 0 and pi.
    return std::atan2(vecLength(vecCross(from, to)), vecDot(from, to));
}

double vecAngle(const XYZ& from, const XYZ& to, const XYZ& normal) {
    const double angle = vecAngle(from, to);
    return vecDot(vecCross(from, to), normal) < 0 ? 2 * kPi - angle : angle;
}

bool vecsAreParallel(const XYZ& a, const XYZ& b) {
    return vecLength(vecCross(a, b)) <= kTolerance * vecLength(a) * vecLength(b);
}

bool vecsAreOrthogonal(const XYZ& a, const XYZ& b) {
    return std::abs(vecDot(a, b)) <= kTolerance * vecLength(a) * vecLength(b);
}

int vecMaxCompIdx(const XYZ& v) {
    int best = 0;
    for (int i = 1; i < 3; ++i)
        if (std::abs(v[i]) > std::abs(v[best])) best = i;
    return best;
}

XYZ vecAnyNormalTo(const XYZ& unit) {
    // Unless the vector is almost vertical, the result is horizontal, so that vertical planes get a horizontal x axis.
    if (std::abs(unit.x) < 1. / 64 && std::abs(unit.y) < 1. / 64) {
        return vecNormalized(XYZ(1, 0, 0) - unit * unit.x);
    }
    return vecNormalized({-unit.y, unit.x, 0});
}

double putInRange(double angle, double center, double period) {
    const double low = center - period / 2;
    double moved = low + std::fmod(angle - low, period);
    if (moved < low) moved += period;
    return moved >= low + period ? low : moved;    // an angle just below the range was rounded to its upper end
}

namespace {

// Returns the axis that the direction misses only through rounding, or -1 if it hits one exactly or points elsewhere.
int findNearlyHitAxis(const XYZ& unit) {
    const int axis = vecMaxCompIdx(unit);
    const XYZ exact = vecGetBasis(axis) * (unit[axis] < 0 ? -1. : 1.);
    return unit != exact && vecAlmostEqual(unit, exact) ? axis : -1;
}

}    // namespace

void fixInaccurateDirection(XYZ& unit) {
    if (const int axis = findNearlyHitAxis(unit); axis >= 0) unit = vecGetBasis(axis) * (unit[axis] < 0 ? -1. : 1.);
}
