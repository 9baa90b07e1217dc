// The surface that a curve sweeps along a straight line, such as the side of an elliptical prism.
#pragma once

#include "host/geometry/curves/GCurve.h"

// u is the curve's parameter. The point at (u, v) is the curve's point plus v times the direction.
class ExtrudedSurf final : public Surface {
public:
    ExtrudedSurf(std::unique_ptr<const GCurve> curve, const XYZ& direction)
        : curve_(std::move(curve)), direction_(direction) {}

    const GCurve& getCurve() const { return *curve_; }
    const XYZ& getDirection() const { return direction_; }

    SurfaceType getType() const override { return SurfaceType::Extruded; }
    SurfacePoint evaluate(UV at) const override;
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    std::unique_ptr<const GCurve> curve_;
    XYZ direction_;
};
