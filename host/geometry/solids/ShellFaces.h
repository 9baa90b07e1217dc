// Orients the faces of a polygon shell, and connects them at their edges. Internal to host/geometry.
#pragma once

#include <functional>

#include "host/geometry/polygons/EdgeSides.h"
#include "host/geometry/polygons/PointPool.h"
#include "host/geometry/solids/GeometryBuilder.h"

// A polygonal face whose corners are numbered points.
struct ShellFace {
    using Ring = std::vector<std::int32_t>;    // numbers of points

    XYZ normal;    // the outline runs counter-clockwise about it, the holes clockwise
    std::vector<Ring> rings;
    ElementId material;
};

// Returns the rings of a face in a form that doesn't depend on the corners at which they start. With `isReversed`,
// returns those of the face with the opposite orientation.
std::vector<ShellFace::Ring> getComparableRings(const ShellFace& face, bool isReversed = false);

// Returns which faces to reverse so that adjacent ones agree, closed pieces point outwards, and cavities inwards. Open
// pieces keep the orientation of most of their faces.
std::vector<bool> findReversedFaces(std::span<const ShellFace> faces, std::span<const EdgeSide> sides,
                                    const PointPool& points);

// Adds the edges between existing points, and returns how each side uses its edge, by EdgeSide::corner. If solids
// touch, more than two faces meet at an edge. Those with the least material between them are then neighbours, and get
// their own edge. A side without a neighbour gets a separate edge.
std::vector<EdgeUse> makeEdges(std::span<const EdgeSide> sides, const std::function<XYZ(std::int32_t face)>& getNormal,
                               GeometryBuilder& builder);
