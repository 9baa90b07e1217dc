#include "host/shapes/ExtrudedSurf.h"

#include "host/shapes/Minimum.h"

SurfacePoint ExtrudedSurf::evaluate(UV at) const {
    SurfacePoint p{curve_->pointAt(at.u) + way_ * at.v, curve_->derivativeAt(at.u), way_, {}};
    p.normal = vecCross(p.du, p.dv);
    vecUnit(p.normal);
    return p;
}

Err ExtrudedSurf::projectPntToSurf(const XYZ& point, UV& at, double* distance) const {
    XYZ along = way_;
    double length = 0;
    if (!vecIsFinite(point) || vecUnit(along, &length)) return 1;
    std::vector<double> samples;
    for (int i = 0; i <= 32; ++i)
        samples.push_back(curve_->getEndParam(0) + (curve_->getEndParam(1) - curve_->getEndParam(0)) * i / 32);
    const auto aside = [&](double u) { return vecLength(vecCross(point - curve_->pointAt(u), along)); };
    const double u = findMinimum(samples, aside);
    at = {u, vecDot(point - curve_->pointAt(u), along) / length};
    if (distance) *distance = aside(u);
    return 0;
}

std::unique_ptr<Surface> ExtrudedSurf::transformed(const Trf& trf) const {
    std::unique_ptr<GCurve> curve = curve_->transformed(trf);
    return curve ? std::make_unique<ExtrudedSurf>(std::move(curve), trf.vector(way_)) : nullptr;
}
