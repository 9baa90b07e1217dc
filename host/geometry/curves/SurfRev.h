// The surface of a curve rotated about an axis, such as a cone, a sphere or a torus.
#pragma once

#include "host/geometry/curves/GCurve.h"

// The curve lies in a plane through the axis. u is the angle from that plane, v the curve's parameter.
class SurfRev final : public Surface {
public:
    SurfRev(std::unique_ptr<const GCurve> curve, const XYZ& center, const XYZ& axis)
        : curve_(std::move(curve)), center_(center), axis_(axis) {}

    const GCurve& getCurve() const { return *curve_; }
    const XYZ& getCenter() const { return center_; }    // a point on the axis
    const XYZ& getAxis() const { return axis_; }

    SurfaceType getType() const override { return SurfaceType::Revolution; }
    SurfacePoint evaluate(UV at) const override;
    // Finds the parameters of the nearest point. For points on the axis, where any angle is right, u stays unchanged.
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    // Returns a StretchedSurf if the transform doesn't preserve angles.
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    XYZ rotated(const XYZ& v, double angle) const { return Trf::rotation(axis_, angle).vector(v); }

    std::unique_ptr<const GCurve> curve_;
    XYZ center_, axis_;
};

// A surface after a transform that changed its shape.
class StretchedSurf final : public Surface {
public:
    // The transform must be invertible.
    StretchedSurf(std::shared_ptr<const Surface> original, const Trf& trf);

    const Surface& getOriginal() const { return *original_; }
    const Trf& getTrf() const { return trf_; }

    SurfaceType getType() const override { return SurfaceType::Stretched; }
    SurfacePoint evaluate(UV at) const override;
    // Finds parameters that are exact for points on the surface, and approximate for others.
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    std::shared_ptr<const Surface> original_;
    Trf trf_, inverse_;
};
