// Finds out whether a solid is a prism: two flat ends, and sides that lead from one to the other in one direction.
//
//   PrismReader prism;
//   if (prism.read(solid, {0, 0, 1}) == 0 && prism.hasParallelEnds())
//       extrude(prism.getProfile(), prism.getDirection(), prism.getDepth());
//
// A PrismReader refers to the solid's faces, and is valid until the solid changes.
#pragma once

#include "host/geometry/solids/Geometry.h"

class PrismReader {
public:
    // Fails if the solid isn't a prism in that direction, which leads from the first end to the second.
    [[nodiscard]] Err read(const Geometry& solid, const XYZ& direction);
    // Reads a prism from some of a solid's faces, for example if the others belong to holes.
    [[nodiscard]] Err read(std::span<const Face* const> faces, const XYZ& direction);
    // Finds the direction itself. A box has three: the vertical one is preferred.
    [[nodiscard]] Err read(const Geometry& solid);

    const XYZ& getDirection() const { return direction_; }    // a unit vector, from the first end to the second
    const Face& getEnd(int end) const { return *ends_[end]; }
    // Returns false if the ends aren't parallel, as in some beams. The prism isn't an extrusion then.
    bool hasParallelEnds() const;
    std::vector<CurveLoop> getProfile() const;    // of the first end: the outline, then its holes
    double getDepth() const;                      // between parallel ends, along the direction

private:
    const Face* ends_[2] = {nullptr, nullptr};
    XYZ direction_;
};

// Returns the directions in which the solid may have been extruded, if it is a prism: that of a curved side or, without
// one, those of the edges at one corner, with vertical ones first. The list may be empty, for example for a sphere.
std::vector<XYZ> findExtrusionDirections(const Geometry& solid);

// Whether a face could be the side of a prism that was extruded in that direction.
bool isPrismSide(const Face& side, const XYZ& direction);
