// Solids and shells that are given by their faces, as other programs write them: polygons over common points, not always
// flat, and not always the right way round.
//
//   PolygonShell shell;
//   shell.addFace({{a, b, c, d}});        // numbers of points, from shell.addPoint(…)
//   std::unique_ptr<Geometry> solid = shell.makeGeometry();
#pragma once

#include <memory>

#include "host/geometry/polygons/PointPool.h"
#include "host/geometry/solids/Geometry.h"

class PolygonShell {
public:
    using Ring = std::vector<std::int32_t>;

    // Points in one place share a number.
    int addPoint(const XYZ& point) { return points_.numberOf(point); }
    int numPoints() const { return points_.size(); }

    // The outline and then its holes. Points that repeat their neighbours don't count. Fails, and adds nothing, when there
    // is no area in the outline.
    Err addFace(std::vector<Ring> rings, ElementId material = {});
    std::size_t numFaces() const { return faces_.size(); }

    // Neighbours look to the same side, and closed pieces outwards. Faces that aren't flat come as triangles. Where one face
    // has a single edge, its neighbours may have several in a row.
    std::unique_ptr<Geometry> makeGeometry() const;

private:
    struct Polygon {
        XYZ normal;                  // the outline runs counter-clockwise about it, the holes clockwise
        std::vector<Ring> rings;
        ElementId material;
    };
    void addTriangles(const Polygon& polygon);

    PointPool points_{kTolerance};
    std::vector<Polygon> faces_;
};
