#include "module/import/geometry/Polylines.h"

#include "host/shapes/Polygon2d.h"
#include "module/common/DirectionSnapping.h"
#include "module/common/IFCDiagnostics.h"
#include "module/import/geometry/CurveReaders.h"
#include "module/import/geometry/Points.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportResult.h"

// Every side turns about its middle, and a corner goes to where its two sides meet. Walking round the polygon and
// correcting one point after the other would hand each error on to the next side, which may be a short one.
void snapPolygonDirections(const Plane& plane, Arr<XYZ>& points, bool isClosed) {
    struct Side { XYZ middle, direction, across; bool isSnapped; };
    const std::size_t count = points.size();
    Arr<Side> sides(isClosed ? count : count - 1);
    bool isAnySnapped = false;
    for (std::size_t i = 0; i < sides.size(); ++i) {
        const XYZ &start = points[i], &end = points[(i + 1) % count];
        XYZ direction = end - start;
        if (vecUnit(direction)) return;
        const XYZ drawn = direction;
        fixImportDirection(direction);
        sides[i] = {(start + end) * 0.5, direction, vecCross(plane.getNorm(), direction), direction != drawn};
        isAnySnapped |= sides[i].isSnapped;
    }
    if (!isAnySnapped) return;

    for (std::size_t i = 0; i < count; ++i) {
        const bool isEnd = !isClosed && (i == 0 || i + 1 == count);
        const Side& before = sides[i == 0 ? (isClosed ? count - 1 : 0) : i - 1];
        const Side& after = isEnd ? before : sides[i];
        if (!before.isSnapped && !after.isSnapped) continue;
        const double toBefore = vecDot(before.middle - points[i], before.across);
        const double toAfter = vecDot(after.middle - points[i], after.across);
        const double turn = vecDot(after.direction, before.across);
        constexpr double kNearlyStraight = 1e-3;    // here the sides meet too far away
        if (std::abs(turn) < kNearlyStraight) points[i] += after.across * toAfter;
        else points[i] += after.direction * (toBefore / turn) - before.direction * (toAfter / turn);
    }
}

namespace {

// Points that are one vertex to the host would make sides of no length.
void dropRepeatedPoints(Arr<XYZ>& points) {
    std::size_t kept = 1;
    for (std::size_t i = 1; i < points.size(); ++i)
        if (vecDist(points[i], points[kept - 1]) > kVertexTolerance) points[kept++] = points[i];
    points.resize(kept);
}

// About which the polygon runs counter-clockwise; fails when it encloses nothing.
Err getNormal(const Arr<XYZ>& points, XYZ& normal) {
    XYZ area;
    for (std::size_t i = 1; i + 1 < points.size(); ++i)
        area += vecCross(points[i] - points[0], points[i + 1] - points[0]);
    normal = area;
    return vecUnit(normal);
}

AString toText(const XYZ& p) { return AString::format("(%g, %g, %g)", p.x, p.y, p.z); }

// The corners of a closed polygon, without the repeated first one.
Err makeOutline(const IFCAnyHandle& polyline, Arr<XYZ>& points, ImporterIFC& importer) {
    if (vecDist(points.front(), points.back()) <= 2 * kVertexTolerance) points.pop_back();
    else importer.addUserWarning(loadAndFormatResourceString(IDS_IFC_POLYLINE_OPEN, toText(points.back()),
                                                             toText(points.front()), polyline.stepId()));
    if (points.size() < 3) return kDegenerateCurve;

    XYZ normal;
    const bool isFlat = getNormal(points, normal) == 0;
    const Plane plane(normal, points.front());
    Arr<UV> corners;
    for (const XYZ& p : points) corners.push_back(plane.toUV(p));
    if (!isFlat || boundaryMeetsItself(corners)) {
        importer.addOrAppendUserWarning(AString::loadString(IDS_IFC_POLYLINE_SELFINTERSECT),
                                        AString::format(" #%d", polyline.stepId()));
        return kSelfIntersecting;
    }

    // An edge of the terrain goes round in the air: it keeps its heights.
    const auto isOffPlane = [&](const XYZ& p) { return distPointToPlane(p, plane) > kVertexTolerance; };
    if (std::any_of(points.begin(), points.end(), isOffPlane)) return 0;
    for (XYZ& p : points) p = plane.projectPntToPlane(p);
    snapPolygonDirections(plane, points, true);
    return 0;
}

}  // namespace

Err processIFCPolyline(const IFCAnyHandle& polyline, CurveLoop& loop, ImporterIFC& importer) {
    Arr<IFCAnyHandle> entities;
    polyline.get("Points", entities);
    Arr<XYZ> points;
    if (Err err = processIFCCartesianPoints(entities, *importer.getImportInfo(), points)) return err;
    if (points.empty()) return kNotImported;
    dropRepeatedPoints(points);

    const bool isOutline = !loop.isOpen();
    Err err = points.size() < 2 ? kDegenerateCurve : isOutline ? makeOutline(polyline, points, importer) : 0;
    if (err == kDegenerateCurve)
        importer.addUserWarning(loadAndFormatResourceString(IDS_IFC_POLYLINE_DEGENERATE, polyline.stepId()));
    if (err) return err;
    if (isOutline) points.push_back(points.front());
    for (std::size_t i = 1; i < points.size(); ++i) loop.append(std::make_unique<GLine>(points[i - 1], points[i]));
    return loop.aggregateAdjacentCurves();
}
