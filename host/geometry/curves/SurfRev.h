// A curve turned about an axis: cones, spheres, rings and what else a lathe makes.
#pragma once

#include "host/geometry/curves/GCurve.h"

// The curve lies in a plane through the axis. u is the angle from there, v the curve's parameter.
class SurfRev final : public Surface {
public:
    SurfRev(std::unique_ptr<const GCurve> curve, const XYZ& center, const XYZ& axis)
        : curve_(std::move(curve)), center_(center), axis_(axis) {}

    const GCurve& getCurve() const { return *curve_; }
    const XYZ& getCenter() const { return center_; }    // some point of the axis
    const XYZ& getAxis() const { return axis_; }

    SurfaceType getType() const override { return SurfaceType::Revolution; }
    SurfacePoint evaluate(UV at) const override;
    // On the axis every angle is as good: u stays as it was passed.
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    // A StretchedSurf when it is no longer round.
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    XYZ turned(const XYZ& v, double angle) const { return Trf::rotation(axis_, angle).vector(v); }

    std::unique_ptr<const GCurve> curve_;
    XYZ center_, axis_;
};

// Any surface after a transform that did not keep its shape.
class StretchedSurf final : public Surface {
public:
    // The transform can be inverted.
    StretchedSurf(std::shared_ptr<const Surface> original, const Trf& trf);

    const Surface& getOriginal() const { return *original_; }
    const Trf& getTrf() const { return trf_; }

    SurfaceType getType() const override { return SurfaceType::General; }
    SurfacePoint evaluate(UV at) const override;
    // Right for points of the surface, and near it for others.
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    std::shared_ptr<const Surface> original_;
    Trf trf_, inverse_;
};
