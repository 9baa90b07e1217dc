#include "module/export/products/OpeningMeasures.h"

#include <algorithm>

#include "IFCExportBodyParams.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/holes/ThroughOpenings.h"
#include "host/elements/shells/VWall.h"
#include "host/geometry/solids/PrismReader.h"
#include "module/export/properties/Quantities.h"
#include "module/export/session/ExportSession.h"

namespace {

std::shared_ptr<const GRep> makeUncutBody(const Element& host) {
    if (const auto* const component = dynamic_cast<const FamilyInstance*>(&host))
        return component->drawWithoutOwnOpenings();
    const auto* const hostObject = dynamic_cast<const HostObj*>(&host);
    auto solid = std::make_unique<Geometry>();
    if (!hostObject || hostObject->makeBodyCutBy({}, *solid)) return {};
    const auto body = std::make_shared<GRep>();
    body->attachSubNode(std::move(solid));
    return body;
}

// Returns the body without openings, or null if it can't be made. May also return null for a component that has no
// openings of its own.
const GRep* getUncutBody(ExportSession& session, const Element& host) {
    auto& [hostId, body] = session.openings.uncutBody;
    if (hostId != host.getId()) body = makeUncutBody(host);
    hostId = host.getId();
    return body.get();
}

// Returns the direction through a wall at the hole. For walls that are components, this is a null vector if the hole
// doesn't reach both sides.
XYZ findDirectionThroughWall(ExportSession& session, const Element& host, const HostCut& hole, const Trf& axes) {
    if (const auto* const wall = dynamic_cast<const VWall*>(&host)) {
        double nearestParam = 0;
        const Err err = wall->getCurve()->closestPoint(hole.getExtent().getCenter(), nearestParam);
        return err ? XYZ() : vecCross(axes.z, wall->getCurve()->evaluate(nearestParam).tangent);
    }
    const GRep* const body = getUncutBody(session, host);
    return body ? findDirectionThrough(hole, *body, axes) : XYZ();
}

// Replaces a solid by an extruded outline. Fails unless it is a prism with parallel ends and without holes.
Err convertSolidToOutline(HostCut& hole) {
    if (hole.loop) return 0;
    PrismReader prism;
    if (!hole.solid || prism.read(*hole.solid) || !prism.hasParallelEnds() || prism.getProfile().size() > 1) return 1;
    hole = {.loop = prism.getProfile()[0],
            .direction = prism.getDirection(),
            .isThrough = false,
            .depth = prism.getDepth()};
    return 0;
}

// The edges of a box-shaped hole, which start at one of its corners. The hole is extruded along `extrusion`.
struct HoleBox {
    XYZ corner, side, depth, extrusion;
};

// Fails unless the hole's outline is a rectangle.
Err readBox(const HostCut& hole, HoleBox& box) {
    Plane plane;
    UV a, b;
    if (hole.loop->getPlane(plane) || !hole.loop->isRectangular(plane, a, b)) return 1;
    const XYZ corner = plane.toXYZ(a);
    box = {corner, plane.toXYZ({b.u, a.v}) - corner, plane.toXYZ({a.u, b.v}) - corner, hole.direction * hole.depth};
    return 0;
}

// Keeps the shape of the hole, but extrudes it along the depth of the box.
void extrudeAlongDepth(const HoleBox& box, HostCut& hole) {
    const auto& [corner, side, depth, extrusion] = box;
    hole.loop = CurveLoop::polygon({corner, corner + side, corner + side + extrusion, corner + extrusion});
    hole.depth = vecLength(depth);
    hole.direction = vecNormalized(depth);
}

// Redefines a vertically extruded hole in a wall as an extrusion through the wall. Fails if such a hole isn't a box.
// Other holes stay as they are.
Err extrudeThroughWall(ExportSession& session, const Element& host, HostCut& hole) {
    const bool isWall = dynamic_cast<const VWall*>(&host) || host.getCategoryId() == OST_Walls;
    if (!isWall || !vecsAreParallel(hole.direction, {0, 0, 1})) return 0;
    HoleBox box;
    if (Err err = readBox(hole, box)) return err;
    if (vecLength(box.depth) > vecLength(box.side)) std::swap(box.side, box.depth);    // most holes are wider than deep
    const Trf axes(vecNormalized(box.side), vecNormalized(box.depth), {0, 0, 1}, {});
    const XYZ through = findDirectionThroughWall(session, host, hole, axes);
    if (std::abs(vecDot(axes.x, through)) > std::abs(vecDot(axes.y, through))) std::swap(box.side, box.depth);
    extrudeAlongDepth(box, hole);
    return 0;
}

// Extrudes a box-shaped hole in the direction in which it goes through the body, such as a roof or pane, even if it was
// drawn in another direction. Holes in a VWall are left to extrudeThroughWall.
void extrudeThroughBody(ExportSession& session, const Element& host, HostCut& hole) {
    const GRep* const body = dynamic_cast<const VWall*>(&host) ? nullptr : getUncutBody(session, host);
    HoleBox box;
    if (!body || readBox(hole, box)) return;
    const XYZ drawnDirection = hole.direction;
    if (!vecIsNull(findDirectionThrough(hole, *body, {drawnDirection, drawnDirection, drawnDirection, {}}))) return;
    const XYZ through = findDirectionThrough(hole, *body, {box.side, box.depth, drawnDirection, {}});
    if (vecIsNull(through)) return;
    if (vecsAreParallel(box.side, through)) std::swap(box.side, box.depth);
    extrudeAlongDepth(box, hole);
}

// Returns the part of the polygon behind the plane, on the side that the normal points away from.
std::vector<XYZ> clipPolygon(const std::vector<XYZ>& polygon, const Plane& plane) {
    std::vector<XYZ> clipped;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const XYZ &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        const double a = plane.signedDistance(from), b = plane.signedDistance(to);
        if (a <= 0) clipped.push_back(from);
        if (a * b < 0) clipped.push_back(from + (to - from) * (a / (a - b)));
    }
    return clipped;
}

// Clips the outline of a hole at the flat outer sides of a body, such as the edges of a slab. A side is an outer one if
// the whole body lies behind it. Fails if the hole lies completely beyond one.
Err clipAtEdges(const GRep& body, HostCut& hole) {
    std::vector<XYZ> bodyCorners, outline = hole.loop->tessellate();
    const std::vector<XYZ> holePoints = hole.getPoints();
    std::vector<Plane> sides;
    forEachNode(body, [&](const GNode& node, const Trf& trf) {
        const auto* const solid = dynamic_cast<const Geometry*>(&node);
        if (!solid) return;
        for (const XYZ& p : solid->getFacets().points) bodyCorners.push_back(trf.point(p));
        for (const Face& face : solid->faces())
            if (face.isPlanar())
                sides.emplace_back(trf.vector(face.getOutwardNormal()), trf.point(face.getPlane().getOrigin()));
    });
    for (const Plane& side : sides) {
        const auto isBeyond = [&](const XYZ& p) { return side.signedDistance(p) > kVertexTolerance; };
        const auto isInside = [&](const XYZ& p) { return side.signedDistance(p) < -kVertexTolerance; };
        // Checked last, because this is slow for large bodies.
        const auto isOuterSide = [&] { return std::ranges::none_of(bodyCorners, isBeyond); };
        if (std::ranges::none_of(holePoints, isInside) && isOuterSide()) return 1;
        const bool isParallelToHole = almostEqual(vecDot(side.getNorm(), hole.direction), 0);
        if (!isParallelToHole || std::ranges::none_of(outline, isBeyond) || !isOuterSide()) continue;
        outline = clipPolygon(outline, side);
        if (outline.size() < 3) return 1;
        hole.loop = CurveLoop::polygon(outline);
    }
    return 0;
}

// Limits a hole to the body of its host. The hole in a slab, for example, may be drawn deeper than the slab is thick.
// Holes in a VWall stay as they are. Fails if the hole lies beyond a flat outer side of the body.
Err limitToBody(ExportSession& session, const Element& host, HostCut& hole) {
    const GRep* const body = dynamic_cast<const VWall*>(&host) ? nullptr : getUncutBody(session, host);
    if (!body) return 0;
    if (Err err = clipAtEdges(*body, hole)) return err;
    const Range depthInBody = getRangeInBody(hole, *body);
    if (depthInBody.to - depthInBody.from > kVertexTolerance) hole.setRange(depthInBody.from, depthInBody.to);
    return 0;
}

// Limits a hole to its wall or, with `heights`, to the part of the host between them. The cut of a roof or void may
// reach beyond a wall, and a tall window beyond one storey. Oblique holes stay as they are. Fails if nothing is left of
// the outline.
Err limitToHost(const Element& host, const IFCRange* heights, HostCut& hole) {
    Plane plane;
    const XYZ up{0, 0, 1};
    if (hole.loop->getPlane(plane)) return 0;
    const bool isVertical = vecsAreParallel(plane.getNorm(), up) && vecsAreParallel(hole.direction, up);
    if (!isVertical && !almostEqual(plane.getNorm().z, 0)) return 0;
    const BBox box = isVertical ? hole.getExtent() : hole.loop->getBBox();
    double bottom = box.min.z, top = box.max.z;
    const auto* const wall = dynamic_cast<const VWall*>(&host);
    if (wall) wall->getZSpan(bottom, top);
    if (heights) bottom = heights->getStart(), top = heights->getEnd();
    if (isVertical) {
        hole.depth = std::min(hole.depth, std::min(top, box.max.z) - std::max(bottom, box.min.z));
        return 0;
    }
    std::vector<Plane> limits{{up, up * top}, {-up, up * bottom}};
    if (const Plane side = wall ? wall->getElevationPlane() : Plane();
        wall && wall->isStraight() && plane.isParallelTo(side)) {
        double start = HUGE_VAL, end = -HUGE_VAL;
        for (const XYZ& p : wall->getFootprint().tessellate())
            start = std::min(start, side.toUV(p).u), end = std::max(end, side.toUV(p).u);
        limits.insert(limits.end(),
                      {{side.getXVec(), side.toXYZ({end, 0})}, {-side.getXVec(), side.toXYZ({start, 0})}});
    }
    std::vector<XYZ> outline = hole.loop->tessellate();
    const auto isWithin = [&](const Plane& limit) {
        return std::ranges::all_of(outline, [&](const XYZ& p) { return limit.signedDistance(p) <= kVertexTolerance; });
    };
    if (std::ranges::all_of(limits, isWithin)) return 0;
    for (const Plane& limit : limits) outline = clipPolygon(outline, limit);
    if (outline.size() < 3) return 1;
    hole.loop = CurveLoop::polygon(outline);
    return 0;
}

// Measures the depth, area and perimeter of a hole and, if it is rectangular, its width and height.
IFCExportBodyParams measure(const HostCut& hole, double scale) {
    IFCExportBodyParams measures;
    // The depth is measured perpendicular to the outline. If that is in the plane of a sloping roof, a vertical hole is
    // as deep as the roof is thick.
    Plane plane;
    const double cosine = hole.loop->getPlane(plane) ? 1 : std::abs(vecDot(plane.getNorm(), hole.direction));
    measures.setScaledLength(hole.depth * cosine * scale);
    measureSection({&*hole.loop, 1}, scale, measures);
    if (!measures.hasHeight()) return measures;
    const BBox box = hole.loop->getBBox();
    // The outline may start with any side, so width and height may be swapped. If the outline is horizontal, its longer
    // side is the height.
    const double rise = (box.max.z - box.min.z) * scale, width = measures.getScaledWidth(),
                 height = measures.getScaledHeight();
    if (rise > kVertexTolerance * scale ? std::abs(width - rise) < std::abs(height - rise) : width > height) {
        measures.setScaledWidth(height);
        measures.setScaledHeight(width);
    }
    return measures;
}

}    // namespace

void writeQuantitiesOfHole(ExportSession& session, const IFCAnyHandle& opening, const Element& host,
                           const IFCRange* heights, HostCut hole) {
    if (!session.getFileType().hasQuantities || convertSolidToOutline(hole)) return;
    extrudeThroughBody(session, host, hole);
    // The hole is limited to the body first, because extrudeThroughWall chooses the direction by the hole's extent.
    if (limitToBody(session, host, hole)) return;
    const XYZ drawnDirection = hole.direction;
    if (extrudeThroughWall(session, host, hole)) return;
    if (hole.direction != drawnDirection && limitToBody(session, host, hole)) return;
    if (limitToHost(host, heights, hole) == 0)
        createOpeningQuantities(session, opening, measure(hole, session.getLinearScale()));
}
