// A surface formed by straight lines between two curves, such as the side of a blend.
#pragma once

#include "host/geometry/curves/GCurve.h"

// u runs from 0 to 1 along both curves, v from 0 on the first to 1 on the second.
class RuledSurf final : public Surface {
public:
    RuledSurf(std::unique_ptr<const GCurve> first, std::unique_ptr<const GCurve> second)
        : first_(std::move(first)), second_(std::move(second)) {}

    const GCurve& getFirst() const { return *first_; }
    const GCurve& getSecond() const { return *second_; }

    SurfaceType getType() const override { return SurfaceType::Ruled; }
    SurfacePoint evaluate(UV at) const override;
    Err projectPntToSurf(const XYZ& point, UV& at, double* distance = nullptr) const override;
    std::unique_ptr<Surface> transformed(const Trf& trf) const override;

private:
    std::unique_ptr<const GCurve> first_, second_;
};
