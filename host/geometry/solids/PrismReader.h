// Tells whether a solid is a prism: two flat ends, and sides that are carried along a way from one to the other.
//
//   PrismReader prism;
//   if (prism.read(solid, {0, 0, 1}) == 0 && prism.hasParallelEnds())
//       extrude(prism.getProfile(), prism.getWay(), prism.getDepth());
//
// It refers to the solid's faces, and holds until that changes.
#pragma once

#include "host/geometry/solids/Geometry.h"

class PrismReader {
public:
    // Fails for what is no prism along that way. The first end is the one where the way begins.
    [[nodiscard]] Err read(const Geometry& solid, const XYZ& way);
    // The same for some of a solid's faces, as when others belong to holes.
    [[nodiscard]] Err read(std::span<const Face* const> faces, const XYZ& way);
    // Finds the way itself. A box has three: it is read upright, if it can be.
    [[nodiscard]] Err read(const Geometry& solid);

    const XYZ& getWay() const { return way_; }    // a unit vector, from the first end to the second
    const Face& getEnd(int end) const { return *ends_[end]; }
    // Whether it is an extrusion: beams may be cut off obliquely at one end.
    bool hasParallelEnds() const;
    std::vector<CurveLoop> getProfile() const;    // of the first end, the outline before its holes
    double getDepth() const;                      // along the way, when the ends are parallel

private:
    const Face* ends_[2] = {nullptr, nullptr};
    XYZ way_;
};

// Along one of them it was extruded, if it is a prism. A round side knows the way. Of the three edges in any corner of
// a flat one, one does.
std::vector<XYZ> findPrismWays(const Geometry& solid);

// Whether a face could be the side of a prism that was extruded that way.
bool isAlong(const Face& side, const XYZ& way);
