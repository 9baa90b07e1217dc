#include "host/geometry/curves/ExtrudedSurf.h"

Plane::Plane(const XYZ& normal, const XYZ& origin) : normal_(normal), origin_(origin) {
    if (vecUnit(normal_)) normal_ = {0, 0, 1};
    x_ = vecAnyNormalTo(normal_);
    y_ = vecCross(normal_, x_);
}

void Plane::getVecs(XYZ& x, XYZ& y, XYZ& normal, XYZ& origin) const {
    x = x_;
    y = y_;
    normal = normal_;
    origin = origin_;
}

Err Plane::getProjection(const XYZ& direction, Trf& projection) const {
    const double alongNormal = vecDot(direction, normal_);
    if (!(std::abs(alongNormal) > kTolerance * vecLength(direction))) return 1;
    const auto project = [&](const XYZ& v) { return v - direction * (vecDot(v, normal_) / alongNormal); };
    projection = {project({1, 0, 0}), project({0, 1, 0}), project({0, 0, 1}),
                  direction * (vecDot(origin_, normal_) / alongNormal)};
    return 0;
}

Err Plane::projectPntToSurf(const XYZ& point, UV& at, double* distance) const {
    if (!vecIsFinite(point)) return 1;
    at = toUV(point);
    if (distance) *distance = std::abs(signedDistance(point));
    return 0;
}

Plane Plane::transformedPlane(const Trf& trf) const {
    XYZ x = trf.vector(x_), normal = vecCross(x, trf.vector(y_));
    if (vecUnit(x) || vecUnit(normal)) return {XYZ(0, 0, 1), trf.point(origin_)};
    return {x, vecCross(normal, x), normal, trf.point(origin_)};
}

std::unique_ptr<Surface> Plane::transformed(const Trf& trf) const {
    return std::make_unique<Plane>(transformedPlane(trf));
}

SurfacePoint CylSurf::evaluate(UV at) const {
    const XYZ y = vecCross(axis_, x_);
    const XYZ outwards = x_ * std::cos(at.u) + y * std::sin(at.u);
    return {center_ + outwards * radius_ + axis_ * at.v, vecCross(axis_, outwards) * radius_, axis_, outwards};
}

Err CylSurf::projectPntToSurf(const XYZ& point, UV& at, double* distance) const {
    const XYZ fromCenter = point - center_;
    const XYZ y = vecCross(axis_, x_);
    const double a = vecDot(fromCenter, x_), b = vecDot(fromCenter, y), r = std::hypot(a, b);
    if (!(r > kTolerance)) return 1;
    at = {putInRange(std::atan2(b, a), kPi, 2 * kPi), vecDot(fromCenter, axis_)};
    if (distance) *distance = std::abs(r - radius_);
    return 0;
}

std::unique_ptr<Surface> CylSurf::transformed(const Trf& trf) const {
    double scale = 1;
    if (!trf.isConformal(nullptr, &scale)) {
        auto profile = GArc(center_, radius_, x_, vecCross(axis_, x_)).transformed(trf);
        return profile ? std::make_unique<ExtrudedSurf>(std::move(profile), trf.vector(axis_)) : nullptr;
    }
    return std::make_unique<CylSurf>(trf.point(center_), radius_ * scale, trf.vector(x_) / scale,
                                     trf.vector(axis_) / scale);
}
