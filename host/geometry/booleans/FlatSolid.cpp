#include "host/geometry/booleans/FlatSolid.h"

#include <algorithm>

double FlatSolid::getVolume(const PointPool& points) const {
    if (corners.empty()) return 0;
    const XYZ from = points[corners[0]];
    double sum = 0;
    for (std::size_t l = 0; l + 1 < loopStarts.size(); ++l) {
        const std::span<const int> loop = getLoop(static_cast<int>(l));
        sum += vecDot(findTwiceArea(loop, points), points[loop[0]] - from);
    }
    return sum / 6;
}

bool FlatSolid::areAllFacesPlanar(const PointPool& points, double tolerance) const {
    return std::ranges::all_of(faces, [&](const FlatFace& face) {
        return std::ranges::all_of(getCorners(face), [&](int corner) {
            return std::abs(vecDot(points[corner], face.normal) - face.offset) <= tolerance;
        });
    });
}

void FlatSolid::turnInsideOut() {
    for (std::size_t l = 0; l + 1 < loopStarts.size(); ++l)
        std::reverse(corners.begin() + loopStarts[l], corners.begin() + loopStarts[l + 1]);
    for (FlatFace& face : faces) face.normal = -face.normal, face.offset = -face.offset;
}

std::vector<EdgeSide> listSides(const FlatSolid& solid) {
    std::vector<EdgeSide> sides;
    sides.reserve(solid.corners.size());
    for (std::size_t f = 0; f < solid.faces.size(); ++f)
        for (int l = solid.faces[f].firstLoop; l < solid.faces[f].endLoop; ++l)
            addSides(solid.getLoop(l), static_cast<int>(f), sides);
    sortByEdge(sides);
    return sides;
}

bool hasOnlyFlatFaces(const Geometry& geometry) {
    return std::ranges::all_of(geometry.faces(), &Face::isPlanar) &&
           std::ranges::all_of(geometry.edges(), &Edge::isLine);
}

void readFlatSolid(const Geometry& geometry, bool triangulatesAll, PointPool& points, FlatSolid& solid) {
    // The points of the triangles are those of the solid, followed by those along its curves and inside curved faces.
    const bool isCurved = !hasOnlyFlatFaces(geometry);
    const std::span<const XYZ> allPoints =
        isCurved ? std::span<const XYZ>(geometry.getFacets().points) : geometry.points();
    std::vector<int> pointNumbers;
    pointNumbers.reserve(allPoints.size());
    for (const XYZ& p : allPoints) pointNumbers.push_back(points.findOrAdd(p));
    std::vector<int> loop;
    const auto addCorner = [&](int number) {
        if (loop.empty() || loop.back() != number) loop.push_back(number);
    };
    const auto addLoop = [&] {
        while (loop.size() > 1 && loop.front() == loop.back()) loop.pop_back();
        if (loop.size() >= 3) solid.addLoop(loop);
        loop.clear();
    };
    for (const Face& face : geometry.faces()) {
        if (triangulatesAll || !face.isPlanar()) {
            for (const Triangle& t : face.getTriangles()) {
                XYZ normal = vecCross(allPoints[t[1]] - allPoints[t[0]], allPoints[t[2]] - allPoints[t[0]]);
                if (vecUnit(normal)) continue;
                for (std::int32_t corner : t) addCorner(pointNumbers[corner]);
                if (loop.size() < 3) {
                    loop.clear();
                    continue;
                }
                addLoop();
                solid.addFace({normal, vecDot(allPoints[t[0]], normal), &face});
            }
            continue;
        }
        const std::size_t numLoopStartsBefore = solid.loopStarts.size();
        for (int l = 0; l < face.numLoops(); ++l) {
            const EdgeLoop& edgeLoop = face.getLoop(l);
            for (int i = 0; i < edgeLoop.numEdges(); ++i) {
                addCorner(pointNumbers[edgeLoop.getStartNumber(i)]);
                if (!isCurved) continue;
                std::vector<XYZ> edgePoints = edgeLoop.getEdge(i).getEdgePntXyz();
                if (edgeLoop.isReversed(i)) std::reverse(edgePoints.begin(), edgePoints.end());
                for (std::size_t k = 1; k + 1 < edgePoints.size(); ++k) addCorner(points.findOrAdd(edgePoints[k]));
            }
            addLoop();
        }
        const XYZ normal = face.getPlane().getNorm();
        if (solid.loopStarts.size() > numLoopStartsBefore)
            solid.addFace({normal, vecDot(face.getPlane().getOrigin(), normal), &face});
    }
}
