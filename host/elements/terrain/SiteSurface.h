// The ground around a building: triangles over surveyed points.
//
//   document.add(std::make_unique<SiteSurface>(points, {plot}));
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/XYZ.h"

class SiteSurface final : public ElementKind<SiteSurface> {
public:
    // Boundaries are closed lines whose corners lie on the ground too: the first goes around it, the others around what is
    // left out. One of fewer than three corners only adds its points. Without boundaries the ground reaches as far as the
    // points.
    explicit SiteSurface(std::vector<XYZ> points, std::vector<std::vector<XYZ>> boundaries = {});
    ~SiteSurface() override;

    const std::vector<XYZ>& getPoints() const { return points_; }
    const std::vector<std::vector<XYZ>>& getBoundaries() const { return boundaries_; }
    void setPoints(std::vector<XYZ> points, std::vector<std::vector<XYZ>> boundaries);

    // Fails when no ground can be made: the points lie on one line, or boundaries cross.
    Err makeConsistent() override { return getGRep() ? 0 : 1; }

protected:
    Err makeGRep(GRep& rep) const override;

private:
    std::vector<XYZ> points_;
    std::vector<std::vector<XYZ>> boundaries_;
};
