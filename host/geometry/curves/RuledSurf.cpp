#include "host/geometry/curves/RuledSurf.h"

#include "host/geometry/curves/Minimum.h"

SurfacePoint RuledSurf::evaluate(UV at) const {
    XYZ points[2], derivatives[2];
    for (const GCurve* curve : {first_.get(), second_.get()}) {
        const int i = curve == second_.get();
        const double start = curve->getEndParam(0), range = curve->getEndParam(1) - start;
        points[i] = curve->pointAt(start + at.u * range);
        derivatives[i] = curve->derivativeAt(start + at.u * range) * range;
    }
    SurfacePoint p{points[0] * (1 - at.v) + points[1] * at.v,
                   derivatives[0] * (1 - at.v) + derivatives[1] * at.v,
                   points[1] - points[0],
                   {}};
    p.normal = vecNormalized(vecCross(p.du, p.dv));
    return p;
}

Err RuledSurf::projectPntToSurf(const XYZ& point, UV& at, double* distance) const {
    if (!vecIsFinite(point)) return 1;
    const auto findNearestV = [&](double u) {
        const XYZ from = first_->evaluate(u, true).point, across = second_->evaluate(u, true).point - from;
        const double squaredLength = vecDot(across, across);
        return squaredLength > 0 ? vecDot(point - from, across) / squaredLength : 0;
    };
    const auto getDistance = [&](double u) { return vecDist(point, evaluate({u, findNearestV(u)}).point); };
    std::vector<double> samples;
    for (int i = 0; i <= 32; ++i) samples.push_back(i / 32.);
    const double u = findArgumentOfMinimum(samples, getDistance);
    at = {u, findNearestV(u)};
    if (distance) *distance = getDistance(u);
    return 0;
}

std::unique_ptr<Surface> RuledSurf::transformed(const Trf& trf) const {
    std::unique_ptr<GCurve> first = first_->transformed(trf), second = second_->transformed(trf);
    return first && second ? std::make_unique<RuledSurf>(std::move(first), std::move(second)) : nullptr;
}
