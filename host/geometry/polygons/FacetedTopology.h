// A mesh of triangles over shared points, counter-clockwise seen from outside.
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
    // In the mesh of a solid: the index of the first triangle of each face, and the total at the end.
    std::vector<std::int32_t> faceStarts;

    BBox getBBox() const;
    double getVolume() const;    // of a closed mesh
    double getArea() const;
    // Returns the loops of edges that have a triangle on only one side. A closed mesh has none.
    std::vector<std::vector<std::int32_t>> getBoundaries() const;
};

// Whether a point lies inside a closed mesh. For points on its surface, the result is arbitrary.
bool isInside(const XYZ& point, std::span<const Triangle> triangles, std::span<const XYZ> points);
