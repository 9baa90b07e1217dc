// The faces of a polygon shell, how they meet, and which way round they are. For host/geometry itself.
#pragma once

#include <functional>

#include "host/geometry/polygons/EdgeSides.h"
#include "host/geometry/polygons/PointPool.h"
#include "host/geometry/solids/GeometryBuilder.h"

struct ShellFace {
    using Ring = std::vector<std::int32_t>;    // numbers of points

    XYZ normal;    // the outline runs counter-clockwise about it, the holes clockwise
    std::vector<Ring> rings;
    ElementId material;
};

// Which faces must be turned so that neighbours look to the same side, closed pieces outwards and their hollows
// inwards. An open piece looks where most of its faces did.
std::vector<bool> findTurnedFaces(std::span<const ShellFace> faces, std::span<const EdgeSide> sides,
                                  const PointPool& points);

// Makes the edges between points that the geometry has already, and tells how each side uses its own, by the side's
// place. Solids may share an edge, or a whole side of a face: neighbours are those with the least material between
// them, and have an edge for themselves. A side may be left over.
std::vector<EdgeUse> makeEdges(std::span<const EdgeSide> sides, const std::function<XYZ(std::int32_t face)>& getNormal,
                               GeometryBuilder& builder);
