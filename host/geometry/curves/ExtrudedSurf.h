// A curve carried along a straight way: the side of a prism over an ellipse or a spline.
#pragma once

#include "host/geometry/curves/GCurve.h"

// u is the curve's parameter, v goes from 0 to 1 on the way.
class ExtrudedSurf final : public Surface {
public:
    ExtrudedSurf(std::unique_ptr<const GCurve> curve, const XYZ& way) : curve_(std::move(curve)), way_(way) {}

    const GCurve& getCurve() const { return *curve_; }
    const XYZ& getWay() const { return way_; }

    SurfaceType getType() const override { return SurfaceType::Extruded; }
    SurfacePoint evaluate(UV at) const override;
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    std::unique_ptr<const GCurve> curve_;
    XYZ way_;
};
