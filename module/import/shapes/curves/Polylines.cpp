// Reads polylines and closed outlines, and corrects inaccurate polygons.
#include "host/base/Err.h"

#include <algorithm>

#include "module/common/DirectionSnapping.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/ShapeCache.h"
#include "module/import/shapes/curves/CurveReaders.h"
#include "module/import/shapes/curves/Points.h"
#include "module/import/shapes/profiles/LoopOrientation.h"
#include "module/import/shapes/profiles/OutlineAreas.h"

// Aligns sides exactly with an axis, or a multiple of 15 degrees, if they nearly follow it, and moves the corners
// accordingly. The points must lie in the plane and differ from their neighbours.
//
// Each side turns about its midpoint, and each corner moves to where its two sides meet. Correcting one point after the
// other would pass each error on to the next side, which may be a short one.
static void snapPolygonDirections(const Plane& plane, std::vector<XYZ>& points) {
    struct Side {
        XYZ middle, direction, normal;
        bool isSnapped;
    };
    const std::size_t count = points.size();
    std::vector<Side> sides(count);
    bool isAnySnapped = false;
    for (std::size_t i = 0; i < sides.size(); ++i) {
        const XYZ &start = points[i], &end = points[(i + 1) % count];
        XYZ direction = end - start;
        if (vecUnit(direction)) return;
        const XYZ originalDirection = direction;
        fixImportDirection(direction);
        sides[i] = {(start + end) * 0.5, direction, vecCross(plane.getNorm(), direction),
                    direction != originalDirection};
        isAnySnapped |= sides[i].isSnapped;
    }
    if (!isAnySnapped) return;

    for (std::size_t i = 0; i < count; ++i) {
        const Side &before = sides[(i + count - 1) % count], &after = sides[i];
        if (!before.isSnapped && !after.isSnapped) continue;
        const double toBefore = vecDot(before.middle - points[i], before.normal);
        const double toAfter = vecDot(after.middle - points[i], after.normal);
        const double sine = vecDot(after.direction, before.normal);
        constexpr double kNearlyStraight = 1e-3;    // below this the sides meet too far away
        if (std::abs(sine) < kNearlyStraight) points[i] += after.normal * toAfter;
        else points[i] += after.direction * (toBefore / sine) - before.direction * (toAfter / sine);
    }
}

namespace {

// Removes points that coincide with the one before, because the sides between them would have no length.
void dropRepeatedPoints(std::vector<XYZ>& points) {
    std::size_t kept = 1;
    for (std::size_t i = 1; i < points.size(); ++i)
        if (vecDist(points[i], points[kept - 1]) > kVertexTolerance) points[kept++] = points[i];
    points.resize(kept);
}

// Returns the normal about which the polygon runs counter-clockwise. Fails if it encloses nothing.
Err getNormal(const std::vector<XYZ>& points, XYZ& normal) {
    XYZ sumOfNormals;
    for (std::size_t i = 1; i + 1 < points.size(); ++i)
        sumOfNormals += vecCross(points[i] - points[0], points[i + 1] - points[0]);
    normal = sumOfNormals;
    return vecUnit(normal);
}

// Removes the last corner if it repeats the first. Otherwise, warns the user that the polyline had to be closed.
void removeClosingCorner(const IFCAnyHandle& polyline, std::vector<XYZ>& corners, ImportSession& session) {
    if (vecDist(corners.front(), corners.back()) <= 2 * kVertexTolerance) return corners.pop_back();
    std::vector<IFCAnyHandle> points;
    polyline.get("Points", points);
    session.getWarnings().add(IDS_IFC_POLYLINE_OPEN, points.front().stepId(), points.back().stepId(),
                              polyline.stepId());
}

Err findAreas(const IFCAnyHandle& curve, std::vector<XYZ> points, ImportSession& session,
              std::vector<OutlineArea>& areas) {
    if (points.size() < 3) return kDegenerateCurve;

    XYZ normal;
    const bool enclosesArea = getNormal(points, normal) == 0;
    const Plane plane(normal, points.front());
    bool wasVisiblyChanged = false;
    if (!enclosesArea || findOutlineAreas(plane, std::move(points), areas, wasVisiblyChanged)) return kSelfIntersecting;
    if (wasVisiblyChanged) session.getWarnings().addNumber(IDS_IFC_OUTLINE_UNTANGLED, curve.stepId());

    // The boundary of a terrain isn't flat, and keeps its heights.
    const auto isOffPlane = [&](const XYZ& p) { return distPointToPlane(p, plane) > kVertexTolerance; };
    if (std::ranges::any_of(areas, [&](const OutlineArea& area) { return std::ranges::any_of(area[0], isOffPlane); }))
        return 0;
    for (OutlineArea& area : areas)
        for (std::vector<XYZ>& ring : area) {
            for (XYZ& p : ring) p = plane.projectPntToPlane(p);
            snapPolygonDirections(plane, ring);
        }
    return 0;
}

Err readPoints(const IFCAnyHandle& polyline, ImportSession& session, std::vector<XYZ>& points) {
    std::vector<IFCAnyHandle> entities;
    polyline.get("Points", entities);
    if (Err err = readCartesianPoints(entities, session.getImportInfoIFC(), points)) return err;
    if (points.empty()) return kNotImported;
    dropRepeatedPoints(points);
    return points.size() < 2 ? kDegenerateCurve : 0;
}

Err warnPolyline(Err err, const IFCAnyHandle& polyline, ImportSession& session) {
    if (err == kDegenerateCurve) session.getWarnings().add(IDS_IFC_POLYLINE_DEGENERATE, polyline.stepId());
    if (err == kSelfIntersecting) session.getWarnings().addNumber(IDS_IFC_POLYLINE_SELFINTERSECT, polyline.stepId());
    return err;
}

Err appendAreas(const IFCAnyHandle& curve, std::vector<XYZ> points, ImportSession& session,
                std::vector<CurveLoops>& areas) {
    std::vector<OutlineArea> cornersOfAreas;
    if (Err err = findAreas(curve, std::move(points), session, cornersOfAreas)) return err;
    for (const OutlineArea& area : cornersOfAreas) {
        CurveLoops& loops = areas.emplace_back();
        for (const std::vector<XYZ>& ring : area)
            if (Err err = loops.emplace_back(CurveLoop::polygon(ring)).aggregateAdjacentCurves()) return err;
    }
    return 0;
}

Err readAreas(const IFCAnyHandle& polyline, ImportSession& session, std::vector<CurveLoops>& areas) {
    std::vector<XYZ> points;
    if (Err err = readPoints(polyline, session, points)) return err;
    removeClosingCorner(polyline, points, session);
    return appendAreas(polyline, std::move(points), session, areas);
}

}    // namespace

Err readOpenPolyline(const IFCAnyHandle& polyline, CurveLoop& loop, ImportSession& session) {
    std::vector<XYZ> points;
    if (Err err = readPoints(polyline, session, points)) return err;
    for (std::size_t i = 1; i < points.size(); ++i) loop.append(std::make_unique<GLine>(points[i - 1], points[i]));
    return loop.aggregateAdjacentCurves();
}

Err processIFCPolyline(const IFCAnyHandle& polyline, CurveLoop& loop, ImportSession& session) {
    if (!loop.isOpen()) {
        std::vector<CurveLoops> areas;
        Err err = readAreas(polyline, session, areas);
        // The loop can hold only one outline.
        if (!err && (areas.size() > 1 || areas[0].size() > 1)) err = kSelfIntersecting;
        if (!err) loop = std::move(areas[0][0]);
        return warnPolyline(err, polyline, session);
    }
    return warnPolyline(readOpenPolyline(polyline, loop, session), polyline, session);
}

static Err readAsOutline(const IFCAnyHandle& curve, ImportSession& session, std::vector<CurveLoops>& areas) {
    CurveLoop& outline = areas.emplace_back().emplace_back();
    if (Err err = processIFCCurve(curve, outline, session)) return err;
    // Because of rounded angles, a full circle may end slightly before its start. It counts as closed.
    if (outline.isOpen()) splitFullCircleLoop(outline), outline.updateCurveLoopOpenStatus();
    return 0;
}

static bool isPolygon(const CurveLoop& outline) {
    const auto isLine = [](const GCurve& curve) { return curve.curveType() == CurveType::Line; };
    return !outline.isOpen() && std::ranges::all_of(outline, isLine);
}

// Polylines aren't cached, because their sides are aligned with the axes of the document, which depends on the
// orientation of the solid. Other curves may come from the cache, and are aligned afterwards if they consist of lines.
Err appendClosedCurveLoop(const IFCAnyHandle& curve, ImportSession& session, std::vector<CurveLoops>& areas) {
    if (curve.isType(IFCEntityType::IfcPolyline)) return warnPolyline(readAreas(curve, session, areas), curve, session);
    ShapeCache& cache = session.getShapeCache();
    std::vector<CurveLoops> newAreas;
    if (Err err = cache.registerUse(curve) ? cache.readOutline(curve, session, newAreas, &readAsOutline)
                                           : readAsOutline(curve, session, newAreas))
        return err;
    CurveLoop& outline = newAreas[0][0];
    if (!isPolygon(outline)) return areas.push_back(std::move(newAreas[0])), 0;
    std::vector<XYZ> corners;
    for (const GCurve& side : outline) corners.push_back(side.getEnd(0));
    return warnPolyline(appendAreas(curve, std::move(corners), session, areas), curve, session);
}
