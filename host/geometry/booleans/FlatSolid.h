// Solids with flat faces only, for the booleans in FlatBoolean.h. Internal to host/geometry.
#pragma once

#include "host/geometry/polygons/EdgeSides.h"
#include "host/geometry/polygons/PointPool.h"
#include "host/geometry/solids/Geometry.h"

// A flat face. Its outer loop runs counter-clockwise about the outward normal, the holes clockwise.
struct FlatFace {
    XYZ normal;
    double offset = 0;               // vecDot(point, normal) for all points of the plane
    const Face* source = nullptr;    // the operand's face that it comes from
    int firstLoop = 0, endLoop = 0;
    bool mayChange = false;    // it is near the other solid, or a gap in its own solid was closed
};

struct FlatSolid {
    std::vector<int> corners;          // of all loops, as numbers of points
    std::vector<int> loopStarts{0};    // where each loop starts in `corners`, and where the last one ends
    std::vector<FlatFace> faces;

    std::span<const int> getLoop(int i) const {
        return {corners.data() + loopStarts[i], static_cast<std::size_t>(loopStarts[i + 1] - loopStarts[i])};
    }
    std::span<const int> getCorners(const FlatFace& face) const {    // of all its loops
        return {corners.data() + loopStarts[face.firstLoop], corners.data() + loopStarts[face.endLoop]};
    }
    void addLoop(std::span<const int> loop) {
        corners.insert(corners.end(), loop.begin(), loop.end());
        loopStarts.push_back(static_cast<int>(corners.size()));
    }
    // Adds a face with the loops that were added since the previous one.
    void addFace(FlatFace face) {
        face.firstLoop = faces.empty() ? 0 : faces.back().endLoop;
        face.endLoop = static_cast<int>(loopStarts.size()) - 1;
        faces.push_back(face);
    }
    double getVolume(const PointPool& points) const;    // negative if the solid is inside out
    // Whether all corners are at most `tolerance` feet from the planes of their faces.
    bool areAllFacesPlanar(const PointPool& points, double tolerance) const;
    void turnInsideOut();
};

std::vector<EdgeSide> listSides(const FlatSolid& solid);    // `EdgeSide::corner` is an index into `corners`

// Whether all faces are planar, and all edges straight.
bool hasOnlyFlatFaces(const Geometry& geometry);

// Adds the faces of a geometry to the solid, and their points to the pool. Curved faces are triangulated and, with
// `triangulatesAll`, also flat ones.
void readFlatSolid(const Geometry& geometry, bool triangulatesAll, PointPool& points, FlatSolid& solid);

// Adds the solid to `geometry`, without details that are too small to be seen. Fails, and leaves `geometry` unchanged,
// if the faces don't close.
Err writeFlatSolid(FlatSolid& solid, const PointPool& points, Geometry& geometry);
