#include "module/common/CurveLoopShapes.h"

#include <algorithm>

#include "IFCFileOwner.h"
#include "host/base/Numbers.h"
#include "host/document/display/GGroup.h"
#include "host/elements/circulation/Stairs.h"
#include "host/geometry/solids/GPolyMesh.h"
#include "module/common/GeometricEntities.h"

// --- kinds of outline ------------------------------------------------------------------------------------------------

bool isCurveLoopCCW(const CurveLoop& loop, const XYZ& normal) {
    const bool isUnbounded = loop.numCurves() == 1 && !loop.first()->isBound();
    return loop.isOpen() || isUnbounded || loop.isCCW(normal);
}

bool curveLoopsHaveOnlyLinesAndArcs(std::span<const GCurve* const> curves) {
    bool hasArc = false;
    for (const GCurve* curve : curves) {
        if (!curve || curve->curveType() > CurveType::Ellipse) return false;
        hasArc |= curve->curveType() != CurveType::Line;
    }
    return hasArc;
}

bool curveLoopsHaveOnlyLinesAndArcs(const CurveLoop& loop) {
    std::vector<const GCurve*> curves;
    for (const GCurve& curve : loop) curves.push_back(&curve);
    return curveLoopsHaveOnlyLinesAndArcs(curves);
}

bool isExtrusionPerpendicular(const Plane& plane, const XYZ& direction) {
    return almostEqual(std::abs(vecDot(plane.getNorm(), direction)), 1);
}

static bool consistsOf(const CurveLoop& loop, CurveType type) {
    return std::all_of(loop.begin(), loop.end(), [&](const GCurve& curve) { return curve.curveType() == type; });
}

bool isRectangularCurveLoop(std::span<const CurveLoop> loops, std::array<int, 4>& corners) {
    if (loops.size() != 1) return false;
    const CurveLoop& loop = loops[0];
    // Without these checks, four lines that don't meet could count as a rectangle. So could a loop without area, as
    // lines without length are at right angles to everything.
    if (loop.isOpen() || !consistsOf(loop, CurveType::Line) || !loop.isContinuousWithinTolerance() ||
        vecIsNull(loop.getAreaVector()))
        return false;

    std::size_t numCorners = 0;
    for (int i = 0; i < loop.numCurves(); ++i) {
        const auto direction = [&](int line) { return static_cast<const GLine&>(loop[line]).getDirection(); };
        const double cosine = vecDot(direction(i), direction((i + 1) % loop.numCurves()));
        if (almostEqual(cosine, 1)) continue;    // the side continues
        if (!almostEqual(cosine, 0) || numCorners == corners.size()) return false;
        corners[numCorners++] = i;
    }
    return numCorners == corners.size();
}

Err getRectangularCurveLoopSize(const CurveLoop& loop, double& width, double& height, const Plane* plane) {
    Plane ownPlane;
    bool isCollinear = false;
    if (!plane) {
        if (loop.getPlane(ownPlane, &isCollinear) || isCollinear) return 1;
        plane = &ownPlane;
    }
    UV low, high;
    if (!loop.isRectangular(*plane, low, high)) return 1;
    width = std::abs(high.u - low.u);
    height = std::abs(high.v - low.v);
    return 0;
}

// Returns the first arc if the loop is a full circle of arcs, otherwise null.
static const GArc* findCircle(const CurveLoop& loop) {
    if (loop.isOpen() || !consistsOf(loop, CurveType::Arc) || !loop.isContinuousWithinTolerance()) return nullptr;
    const GArc& circle = static_cast<const GArc&>(*loop.first());
    for (const GCurve& curve : loop) {
        const GArc& arc = static_cast<const GArc&>(curve);
        if (!vecAlmostEqual(arc.getCenter(), circle.getCenter()) || !almostEqual(arc.getRadius(), circle.getRadius()))
            return nullptr;
    }
    // Arcs may also run back and forth, and then they enclose nothing.
    const double turns = vecLength(loop.getAreaVector()) / (kPi * circle.getRadius() * circle.getRadius());
    return std::abs(turns - 1) < 0.5 ? &circle : nullptr;
}

bool getCircleFromCurveLoop(IFCFileOwner& file, double fileUnitsPerFoot, const Plane& plane,
                            std::span<const CurveLoop> loops, IFCAnyHandle* position, IFCMeasureValue* radius) {
    const GArc* const circle = loops.size() == 1 ? findCircle(loops[0]) : nullptr;
    if (!circle || !almostEqual(std::abs(vecDot(circle->getNorm(), plane.getNorm())), 1)) return false;
    if (radius) *radius = IFCMeasureValue::create(roundMeasure(circle->getRadius() * fileUnitsPerFoot));
    if (position) {
        const UV center = plane.toUV(circle->getCenter());
        *position = file.createAxis2Placement2D(
            createCartesianPoint2D(file, {center.u * fileUnitsPerFoot, center.v * fileUnitsPerFoot}),
            createSnappedDirection(file, {1, 0}));
    }
    return true;
}

// --- measures --------------------------------------------------------------------------------------------------------

Err getCurveLoopsPerimeters(std::span<const CurveLoop> loops, double& inner, double& outer) {
    if (loops.empty() || std::any_of(loops.begin(), loops.end(), [](const CurveLoop& loop) { return loop.isOpen(); }))
        return 1;
    outer = loops[0].exactLengthSlowlyComputed();
    inner = 0;
    for (const CurveLoop& hole : loops.subspan(1)) inner += hole.exactLengthSlowlyComputed();
    return 0;
}

Err getGNodesBoundingBox(std::span<const GNode* const> nodes, BBox& box) {
    BBox totalBox;
    for (const GNode* node : nodes) {
        BBox nodeBox;
        Err err = 1;
        if (const auto* graphics = dynamic_cast<const GRep*>(node)) err = graphics->getBBox(nodeBox);
        else if (const auto* solid = dynamic_cast<const Geometry*>(node)) err = solid->computeBBoxes(nodeBox);
        else if (const auto* mesh = dynamic_cast<const GPolyMesh*>(node))
            nodeBox = mesh->getFacetedTopology().getBBox(), err = 0;
        if (!err) totalBox.add(nodeBox);
    }
    if (totalBox.isEmpty()) return 1;
    box = totalBox;
    return 0;
}

int countLegacyStairsRiserCurves(const Stairs_Legacy& stairs) {
    const ADocument* const document = stairs.getDocument();
    const auto* const sketch = document ? document->getElementAs<Sketch>(stairs.get().sketchId) : nullptr;
    if (!sketch) return 0;
    return static_cast<int>(std::ranges::count_if(sketch->getCurveIds(), [&](ElementId id) {
        const StairsCurveData* const data = asStairsCurveData(document->getElement(id));
        return data && data->kind == StairsCurveData::Riser;
    }));
}
