#include "host/geometry/curves/SurfRev.h"

// Points closer to the axis than this count as poles. With the coordinates of a national grid, rounding moves poles
// away from the axis.
static constexpr double kPoleRadius = 1e-6;

SurfacePoint SurfRev::evaluate(UV at) const {
    const XYZ curveOffset = curve_->pointAt(at.v) - center_, offset = rotated(curveOffset, at.u);
    SurfacePoint p{center_ + offset, vecCross(axis_, offset), rotated(curve_->derivativeAt(at.v), at.u), {}};
    p.normal = vecCross(p.du, p.dv);
    if (vecLength(p.du) > kPoleRadius && vecUnit(p.normal) == 0) return p;
    // At a pole du vanishes, so the normal is taken from a point beside it.
    const double start = curve_->getEndParam(0), end = curve_->getEndParam(1), toMiddle = (start + end) / 2 - at.v;
    const double nearbyParameter = at.v + 1e-4 * (toMiddle == 0 ? 1 : toMiddle);
    p.normal = vecCross(vecCross(axis_, rotated(curve_->pointAt(nearbyParameter) - center_, at.u)),
                        rotated(curve_->derivativeAt(nearbyParameter), at.u));
    p.normal = vecNormalized(p.normal);
    return p;
}

Err SurfRev::projectPntToSurf(const XYZ& point, UV& at, double* distance) const {
    // The point is rotated into the half-plane of the curve, and the nearest point of the curve is found there.
    const auto getRadialVector = [&](const XYZ& p) { return p - center_ - axis_ * vecDot(p - center_, axis_); };
    const XYZ toCurve = getRadialVector(curve_->evaluate(0.5, true).point), toPoint = getRadialVector(point);
    if (!vecIsFinite(point)) return 1;
    const bool hasAngle = vecLength(toPoint) > kPoleRadius;
    // Angles are measured from 0 to a full turn, but the first corners of a face may lie slightly before 0.
    if (hasAngle) at.u = putInRange(vecAngle(toCurve, toPoint, axis_), kPi - 1e-3, 2 * kPi);
    double gap = 0;
    if (Err err = curve_->closestPoint(hasAngle ? center_ + rotated(point - center_, -at.u) : point, at.v, &gap))
        return err;
    if (distance) *distance = gap;
    return 0;
}

std::unique_ptr<Surface> SurfRev::transformed(const Trf& trf) const {
    bool mirrored = false;
    double scale = 1;
    if (!trf.isConformal(&mirrored, &scale))
        return std::make_unique<StretchedSurf>(std::make_shared<SurfRev>(curve_->copy(), center_, axis_), trf);
    // Mirroring reverses the sense of rotation.
    return std::make_unique<SurfRev>(curve_->transformed(trf), trf.point(center_),
                                     trf.vector(axis_) / (mirrored ? -scale : scale));
}

StretchedSurf::StretchedSurf(std::shared_ptr<const Surface> original, const Trf& trf)
    : original_(std::move(original)), trf_(trf), inverse_(trf.getInverse()) {}

SurfacePoint StretchedSurf::evaluate(UV at) const {
    const SurfacePoint p = original_->evaluate(at);
    SurfacePoint stretched{trf_.point(p.point), trf_.vector(p.du), trf_.vector(p.dv), {}};
    // Normals are transformed by the transposed inverse.
    stretched.normal = {vecDot(inverse_.x, p.normal), vecDot(inverse_.y, p.normal), vecDot(inverse_.z, p.normal)};
    if (trf_.determinant() < 0) stretched.normal = -stretched.normal;
    stretched.normal = vecNormalized(stretched.normal);
    return stretched;
}

Err StretchedSurf::projectPntToSurf(const XYZ& point, UV& at, double* distance) const {
    if (Err err = original_->projectPntToSurf(inverse_.point(point), at)) return err;
    if (distance) *distance = vecDist(point, trf_.point(original_->evaluate(at).point));
    return 0;
}

std::unique_ptr<Surface> StretchedSurf::transformed(const Trf& trf) const {
    return std::make_unique<StretchedSurf>(original_, Trf::concatTrf(trf, trf_));
}
