#include "host/geometry/curves/ExtrudedSurf.h"

#include "host/geometry/curves/Minimum.h"

SurfacePoint ExtrudedSurf::evaluate(UV at) const {
    SurfacePoint p{curve_->pointAt(at.u) + direction_ * at.v, curve_->derivativeAt(at.u), direction_, {}};
    p.normal = vecNormalized(vecCross(p.du, p.dv));
    return p;
}

Err ExtrudedSurf::projectPntToSurf(const XYZ& point, UV& at, double* distance) const {
    XYZ unitDirection = direction_;
    double length = 0;
    if (!vecIsFinite(point) || vecUnit(unitDirection, &length)) return 1;
    const auto getDistance = [&](double u) { return vecLength(vecCross(point - curve_->pointAt(u), unitDirection)); };
    double u = 0;
    const auto* conic = dynamic_cast<const GConic*>(curve_.get());
    const double alongNormal = conic ? vecDot(conic->getNorm(), unitDirection) : 0;
    if (std::abs(alongNormal) > 1e-3) {
        // Project the point into the curve's plane. In an oblique extrusion, this is only exact for points on the
        // surface.
        const double height = vecDot(point - conic->getCenter(), conic->getNorm()) / alongNormal;
        if (conic->closestPoint(point - unitDirection * height, u)) return 1;
    } else {
        std::vector<double> samples;
        for (int i = 0; i <= 32; ++i)
            samples.push_back(curve_->getEndParam(0) + (curve_->getEndParam(1) - curve_->getEndParam(0)) * i / 32);
        u = findArgumentOfMinimum(samples, getDistance);
    }
    at = {u, vecDot(point - curve_->pointAt(u), unitDirection) / length};
    if (distance) *distance = getDistance(u);
    return 0;
}

std::unique_ptr<Surface> ExtrudedSurf::transformed(const Trf& trf) const {
    std::unique_ptr<GCurve> curve = curve_->transformed(trf);
    return curve ? std::make_unique<ExtrudedSurf>(std::move(curve), trf.vector(direction_)) : nullptr;
}
