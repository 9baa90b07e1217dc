// Checks, measures, repairs and projects loops.
#include <algorithm>

#include "host/geometry/curves/CurveLoop.h"
#include "host/geometry/polygons/NearPairs.h"
#include "host/geometry/polygons/Polygon2d.h"

namespace {

Polygon2d flatten(const CurveLoop& loop, const Plane& plane) {
    Polygon2d polygon;
    for (const XYZ& p : loop.tessellate()) polygon.push_back(plane.toUV(p));
    return polygon;
}

}    // namespace

std::vector<bool> findInvalidLoops(std::span<const CurveLoop> loops, const XYZ& normal) {
    std::vector<bool> isInvalid(loops.size());
    std::vector<Polygon2d> polygons;
    const Plane plane(normal, loops[0].first()->getEnd(0));
    for (const CurveLoop& loop : loops) polygons.push_back(flatten(loop, plane));
    for (std::size_t i = 0; i < polygons.size(); ++i)
        isInvalid[i] = polygons[i].size() < 3 ||
                       (i > 0 && locatePoint(polygons[0], polygons[i].front()) != PointInPolygon::Inside);
    forEachNearPair(boxesOf(polygons), kVertexTolerance, [&](int first, int second) {
        if (isInvalid[second] && (first == 0 || isInvalid[first]))
            return;    // saves time if thousands of holes overlap
        const Polygon2d &a = polygons[first], &b = polygons[second];
        const bool isNestingValid = first == 0 || (locatePoint(a, b.front()) == PointInPolygon::Outside &&
                                                   locatePoint(b, a.front()) == PointInPolygon::Outside);
        if (isNestingValid && !boundariesMeet(a, b)) return;
        isInvalid[second] = true;
        if (first != 0) isInvalid[first] = true;
    });
    return isInvalid;
}

Err checkAndFlipCurveLoops(std::span<CurveLoop> loops, const XYZ& direction,
                           const CheckAndFlipCurveLoopsOptions& options) {
    XYZ normal = direction;
    if (loops.empty() || vecUnit(normal)) return 1;
    for (const CurveLoop& loop : loops) {
        if (!loop.isValid() || loop.isOpen()) return 1;
        // A loop seen edge-on has no area to extrude.
        if (std::abs(vecDot(loop.getAreaVector(), normal)) <= kVertexTolerance * kVertexTolerance) return 1;
    }
    if (options.checksHoles && std::ranges::count(findInvalidLoops(loops, normal), true) > 0) return 1;
    for (CurveLoop& loop : loops)
        if (loop.isCCW(normal) != (&loop == &loops[0])) loop.flip();
    return 0;
}

Err CurveLoopUtilities::computeAreaOfCurveLoops(std::span<const CurveLoop> loops, double& area, const Plane* plane) {
    // The largest loop is the outer one: callers may list it after its holes.
    double largest = 0, total = 0;
    for (const CurveLoop& loop : loops) {
        if (loop.isEmpty() || loop.isOpen()) return 1;
        const XYZ areaVector = loop.getAreaVector();
        const double loopArea = plane ? std::abs(vecDot(areaVector, plane->getNorm())) : vecLength(areaVector);
        largest = std::max(largest, loopArea);
        total += loopArea;
    }
    area = largest - (total - largest);
    return loops.empty() ? 1 : 0;
}

bool curveLoopIntersectsSelf(const CurveLoop& loop) {
    Plane plane;
    bool isCollinear = false;
    if (loop.isOpen()) return !loop.isEmpty() && !loop.getPlane(plane) && lineMeetsItself(flatten(loop, plane));
    return loop.getPlane(plane, &isCollinear) || isCollinear || boundaryMeetsItself(flatten(loop, plane));
}

bool isCurveLoopDegenerate(const CurveLoop& loop, const XYZ& normal) {
    XYZ unitNormal = normal;
    if (loop.isEmpty() || vecUnit(unitNormal)) return true;
    return std::abs(vecDot(loop.getAreaVector(), unitNormal)) <=
           kVertexTolerance * loop.exactLengthSlowlyComputed() / 2;
}

Err removeShortCurvesFromLoop(CurveLoop& loop) {
    CurveLoop longCurves(loop.isOpen());
    const bool isAnyShort = std::ranges::any_of(loop, [](const GCurve& curve) { return curve.isTooShort(); });
    if (isAnyShort)
        for (const GCurve& curve : loop)
            if (!curve.isTooShort()) longCurves.append(curve);
    CurveLoop& kept = isAnyShort ? longCurves : loop;
    // Even long curves enclose no area if they run there and back.
    if (kept.isEmpty() || (!kept.isOpen() && isCurveLoopDegenerate(kept, kept.getAreaVector())))
        return kDegenerateCurve;
    // Closes gaps between the curves by moving the ends of lines. Moving the end of an arc would change its shape.
    for (int i = 0; i < kept.numCurves(); ++i) {
        if (kept.isOpen() && i == 0) continue;
        GCurve &before = kept[(i + kept.numCurves() - 1) % kept.numCurves()], &curve = kept[i];
        const XYZ from = before.getEnd(1), to = curve.getEnd(0);
        if (from == to || kept.numCurves() == 1) continue;
        const auto replaceLine = [](GCurve& line, const XYZ& start, const XYZ& end) {
            GLine newLine(start, end, line.getId());
            newLine.setGStyleId(line.getGStyleId());
            newLine.setDisplayCode(line.getDisplayCode());
            static_cast<GLine&>(line) = newLine;
        };
        if (curve.curveType() == CurveType::Line) replaceLine(curve, from, curve.getEnd(1));
        else if (before.curveType() == CurveType::Line) replaceLine(before, before.getEnd(0), to);
    }
    if (isAnyShort) loop = std::move(longCurves);
    return 0;
}

Err projectCurveLoopOntoSurface(const Plane& plane, const CurveLoop& loop, const XYZ& direction, CurveLoop& projected) {
    Trf projection;
    if (plane.getProjection(direction, projection)) return 1;
    std::unique_ptr<CurveLoop> projectedLoop = loop.transformLoop(projection);
    if (!projectedLoop) return 1;
    projected = std::move(*projectedLoop);
    return 0;
}
