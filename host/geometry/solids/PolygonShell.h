// Builds solids and shells from faces as other programs write them: polygons over common points, not always flat, and
// not always with the right orientation.
//
//   PolygonShell shell;
//   shell.addFace({{a, b, c, d}});        // numbers of points, from shell.addPoint(…)
//   std::unique_ptr<Geometry> solid = shell.makeGeometry();
#pragma once

#include <memory>

#include "host/geometry/solids/ShellFaces.h"

class PolygonShell {
public:
    using Ring = ShellFace::Ring;

    // Returns the point's number. Coincident points share one.
    int addPoint(const XYZ& point) { return points_.findOrAdd(point); }

    // Adds an outline and its holes, in any order. Separate outlines become separate faces. Points that repeat their
    // neighbours are ignored. Fails, and adds nothing, if the outline has no area. Faces too thin to be seen are only
    // used if gaps would remain without them.
    Err addFace(std::vector<Ring> rings, ElementId material = {});
    std::size_t numFaces() const { return faces_.size(); }

    // Connects the faces. Adjacent ones get the same orientation, and closed pieces point outwards. A piece inside a
    // solid is a cavity if the two were given with opposite orientations. Faces that aren't flat become triangles. One
    // edge of a face may match several consecutive edges of its neighbours. If faces are missing, the result is an open
    // shell.
    std::unique_ptr<Geometry> makeGeometry() const;

private:
    // Copies of a point in a file may differ in their last digits. If they weren't merged, slivers would remain between
    // faces, and appear in other places after each round trip.
    static constexpr double kMergeTolerance = 1e-6;

    // Adds a polygon as one face or, if it isn't flat or has the same point twice, as triangles. The first ring is the
    // outline.
    Err addPolygon(std::vector<Ring> rings, ElementId material);
    void addTriangles(const ShellFace& polygon);

    PointPool points_{kMergeTolerance};
    std::vector<ShellFace> faces_, needles_;    // needles are too thin to be seen
};
