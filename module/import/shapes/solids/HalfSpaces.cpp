#include "module/import/shapes/solids/HalfSpaces.h"

#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/curves/Curves.h"

namespace {

constexpr double kMargin = 1;    // how far the prism for a half-space extends beyond the body, in feet

// Reads the plane, whose normal points into the half-space.
Err readBasePlane(const IFCAnyHandle& halfSpace, ImportSession& session, Plane& plane) {
    const IFCAnyHandle surface = halfSpace.get("BaseSurface");
    if (!surface.isType(IFCEntityType::IfcElementarySurface)) return kNotImported;
    IFCImportTrfScope scope(session);
    if (processIFCAxis2Placement(surface.get("Position"), scope)) return kNotImported;
    const Trf frame = scope.getTrf();
    XYZ normal = vecCross(frame.x, frame.y);
    if (vecUnit(normal)) return kNotImported;
    bool isBelowPlane = false;
    halfSpace.get("AgreementFlag", isBelowPlane);
    const bool isNormalAlongZ = vecDot(normal, frame.z) > 0;
    plane = Plane(isNormalAlongZ == isBelowPlane ? -normal : normal, frame.origin);
    return 0;
}

// Returns how far the box reaches into the half-space, along the normal.
double getDepth(const Plane& plane, const BBox& extent) {
    double depth = -1e300;
    for (int corner = 0; corner < 8; ++corner) {
        const XYZ p(corner & 1 ? extent.max.x : extent.min.x, corner & 2 ? extent.max.y : extent.min.y,
                    corner & 4 ? extent.max.z : extent.min.z);
        depth = std::max(depth, plane.signedDistance(p));
    }
    return depth;
}

CurveLoop makeSquare(const Plane& plane, const BBox& extent) {
    const XYZ middle = plane.projectPntToPlane(extent.getCenter());
    const double halfWidth = vecDist(extent.min, extent.max) + kMargin;
    const XYZ x = plane.getXVec() * halfWidth, y = vecCross(plane.getNorm(), plane.getXVec()) * halfWidth;
    return CurveLoop::polygon({middle - x - y, middle + x - y, middle + x + y, middle - x + y});
}

// Handles a plane that is parallel to the direction in which the boundary is extruded: cuts the boundary by the plane,
// and extrudes the rest through the box. Fails if the boundary is curved.
Err extrudeClippedBoundary(const CurveLoop& boundary, const Plane& plane, const BBox& extent, IFCExtrusion& volume) {
    std::vector<XYZ> kept;
    for (const GCurve& side : boundary) {
        if (side.curveType() != CurveType::Line) return kNotImported;
        const XYZ start = side.getEnd(0), end = side.getEnd(1);
        const double startDepth = plane.signedDistance(start), endDepth = plane.signedDistance(end);
        if (startDepth > 0) kept.push_back(start);
        if ((startDepth > 0) != (endDepth > 0))
            kept.push_back(start + (end - start) * (startDepth / (startDepth - endDepth)));
    }
    if (kept.size() < 3) return 0;
    CurveLoop base = CurveLoop::polygon(kept);
    if (removeShortCurvesFromLoop(base)) return 0;    // the plane may only touch a corner
    volume.normal = volume.direction;
    const double depthBelow = getDepth(Plane(-volume.direction, kept[0]), extent) + kMargin;
    base.move(volume.direction * -depthBelow);
    volume.depth = depthBelow + getDepth(Plane(volume.direction, kept[0]), extent) + kMargin;
    volume.loops.push_back(std::move(base));
    return 0;
}

// Reads the boundary. Extruded along the z axis of its coordinate system, it limits the half-space.
Err readBoundary(const IFCAnyHandle& halfSpace, ImportSession& session, const Plane& plane, const BBox& extent,
                 IFCExtrusion& volume) {
    const IFCAnyHandle position = halfSpace.get("Position"), boundary = halfSpace.get("PolygonalBoundary");
    if (!position.hasValue() || !boundary.hasValue()) return refuseWithoutValue(halfSpace, kSomeAttribute);
    IFCImportTrfScope scope(session);
    if (processIFCAxis2Placement(position, scope)) return kNotImported;
    volume.direction = scope.getTrf().z;
    if (vecUnit(volume.direction)) return kNotImported;
    CurveLoop drawn, projected;
    if (Err err = processIFCBoundedCurve(boundary, drawn, session)) return err;
    const double cosine = vecDot(volume.direction, plane.getNorm());
    if (std::abs(cosine) <= kTolerance) return extrudeClippedBoundary(drawn, plane, extent, volume);
    if (cosine < 0) volume.direction = -volume.direction;
    if (projectCurveLoopOntoSurface(plane, drawn, volume.direction, projected)) return kNotImported;
    if (removeShortCurvesFromLoop(projected)) {
        session.getWarnings().add(IDS_IFC_SHORT_CURVES, halfSpace.stepId());
        return kDegenerateCurve;
    }
    volume.loops.push_back(std::move(projected));
    return 0;
}

}    // namespace

Err processIFCHalfSpaceSolid(const IFCAnyHandle& halfSpace, ImportSession& session, const BBox& extent,
                             IFCExtrusion& volume) {
    Plane plane;
    if (Err err = readBasePlane(halfSpace, session, plane)) return err;
    volume = {};
    volume.normal = volume.direction = plane.getNorm();
    const double depth = getDepth(plane, extent);
    if (depth <= kVertexTolerance) return 0;
    volume.depth = depth + kMargin;
    const bool isBounded = halfSpace.isType(IFCEntityType::IfcPolygonalBoundedHalfSpace);
    volume.cutKind = isBounded ? IFCCut::BoundedHalfSpace : IFCCut::HalfSpace;
    if (isBounded) return readBoundary(halfSpace, session, plane, extent, volume);
    volume.loops.push_back(makeSquare(plane, extent));
    volume.isKnownValid = true;
    return 0;
}
