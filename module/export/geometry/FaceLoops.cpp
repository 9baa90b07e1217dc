#include "module/export/geometry/FaceLoops.h"

#include <algorithm>

#include "host/geometry/polygons/Polygon2d.h"

static Polygon2d flattenLoop(const EdgeLoop& loop) {
    Polygon2d polygon;
    for (const XYZ& point : loop.getPoints()) polygon.push_back(loop.getFace().getPlane().toUV(point));
    return polygon;
}

// Returns the smallest outline around a hole, as an outline may lie in a hole of another one.
static FaceOutline* findOutlineAround(std::span<FaceOutline> outlines, const EdgeLoop& hole) {
    const UV corner = hole.getFace().getPlane().toUV(hole.getStart(0));
    FaceOutline* found = nullptr;
    double smallestArea = HUGE_VAL;
    for (FaceOutline& outline : outlines) {
        const Polygon2d polygon = flattenLoop(*outline.outer);
        const double area = std::abs(signedArea(polygon));
        if (area < smallestArea && locatePoint(polygon, corner) != PointInPolygon::Outside)
            smallestArea = area, found = &outline;
    }
    return found;
}

std::vector<FaceOutline> getOutlines(const Face& face) {
    std::vector<const EdgeLoop*> outer, holes;
    face.getOuterLoops(outer, holes);
    std::vector<FaceOutline> outlines;
    for (const EdgeLoop* loop : outer) outlines.push_back({loop, {}});
    if (outlines.size() == 1) {
        outlines[0].holes = std::move(holes);
        return outlines;
    }
    for (const EdgeLoop* hole : holes)
        if (FaceOutline* outline = findOutlineAround(outlines, *hole)) outline->holes.push_back(hole);
    return outlines;
}

std::vector<CurveLoop> getCurveLoops(const FaceOutline& outline) {
    std::vector<CurveLoop> loops{convertEdgeLoopToCurveLoop(*outline.outer)};
    for (const EdgeLoop* hole : outline.holes) loops.push_back(convertEdgeLoopToCurveLoop(*hole));
    return loops;
}

int getOuterLoopIndex(std::span<const CurveLoop> loops) {
    Plane plane;
    if (loops.empty() || loops[0].getPlane(plane) ||
        groupCurveLoops({loops.begin(), loops.end()}, plane.getNorm()).size() != 1)
        return -1;
    const auto largest =
        std::ranges::max_element(loops, {}, [](const CurveLoop& loop) { return vecLength(loop.getAreaVector()); });
    return static_cast<int>(largest - loops.begin());
}
