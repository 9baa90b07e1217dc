// Triangles over shared points, counter-clockwise seen from outside.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "host/geometry/curves/BBox.h"

using Triangle = std::array<std::int32_t, 3>;

struct FacetedTopology {
    std::vector<XYZ> points;
    std::vector<Triangle> triangles;
    // For the triangles of a solid: where those of each face begin, and one more for the end.
    std::vector<std::int32_t> faceStarts;

    BBox getBBox() const;
    double getVolume() const;    // of a closed mesh
    double getArea() const;
    // Closed loops of points around the triangles: edges that only one triangle has.
    std::vector<std::vector<std::int32_t>> getBoundaries() const;
};

// Whether a point lies within closed triangles, and not just on them.
bool isInside(const XYZ& point, std::span<const Triangle> triangles, std::span<const XYZ> points);
