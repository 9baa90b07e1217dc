#include "module/export/products/HoleBodies.h"

#include "IFCExportBodyParams.h"
#include "host/geometry/solids/Solids.h"
#include "module/common/CurveLoopShapes.h"
#include "module/export/geometry/Bodies.h"
#include "module/export/geometry/ExtrudedSolids.h"
#include "module/export/geometry/ShapeRepresentations.h"
#include "module/export/products/HostCuts.h"

HoleBody makeHoleBody(const Element& host, const HostCut& hole) {
    HoleBody body;
    if (!hole.loop) {
        if (hole.solid) body.corners = hole.solid->getFacets().points;
        return body;
    }
    const auto* const cutHost = dynamic_cast<const HostObj*>(&host);
    const HoleRange range = cutHost ? getHoleRange(*cutHost, hole) : HoleRange{0, hole.depth};
    body.loop = *hole.loop;
    body.loop.move(hole.direction * range.from);
    body.length = range.to - range.from;
    body.corners = body.loop.tessellate();
    for (std::size_t i = 0, count = body.corners.size(); i < count; ++i) body.corners.push_back(body.corners[i] + hole.direction * body.length);
    return body;
}

BBox getExtentOfHole(const HostCut& hole) {
    BBox box;
    if (hole.loop) box = hole.loop->getBBox();
    else if (hole.solid->computeBBoxes(box)) return {};
    return box;
}

BBox getBoxFrom(std::span<const XYZ> points, Trf place) {
    BBox box;
    if (place.invert()) return box;
    for (const XYZ& p : points) box.add(place.point(p));
    return box;
}

// A representation has one kind of item, so a single solid makes solids of all.
static Err createSolids(ExportSession& session, const Element& host, std::span<const HostCut> holes, std::span<const HoleBody> bodies, IFCAnyHandleOwner& shape) {
    ElementShape solids;
    for (std::size_t i = 0; i < holes.size(); ++i) {
        std::unique_ptr<Geometry> solid = holes[i].solid ? holes[i].solid->copy() : std::make_unique<Geometry>();
        if (!holes[i].solid)
            if (Err err = solid->extrudeCurveLoops({&bodies[i].loop, 1}, holes[i].direction, bodies[i].length)) return err;
        solids.solids.push_back(std::move(solid));
    }
    IFCExportBodyParams measures;
    return exportBodyFromGNodes(session, host, host.getCategoryId(), solids, {}, &measures, shape);
}

Err createShapeOfHoles(ExportSession& session, const Element& host, std::span<const HostCut> holes, std::span<const HoleBody> bodies, IFCAnyHandleOwner& shape) {
    if (!std::ranges::all_of(holes, [](const HostCut& hole) { return hole.loop.has_value(); })) return createSolids(session, host, holes, bodies, shape);
    for (std::size_t i = 0; i < holes.size(); ++i) {
        // Outlines may lie at a slant to the way in which they are carried.
        const auto& [loop, length, corners] = bodies[i];
        Plane plane;
        if (Err err = getPlaneAlongLongest(loop, holes[i].direction, plane)) return err;
        const double depth = length * std::abs(vecDot(plane.getNorm(), holes[i].direction)) * session.getLinearScale();
        if (Err err = createBodyShapeRepresentation(session, host, host.getCategoryId(), {&loop, 1}, plane, holes[i].direction, depth, shape)) return err;
    }
    return 0;
}
