#include "module/export/geometry/HostBoundaries.h"

#include "ExporterIFCUtils.h"
#include "host/base/Diagnostics.h"
#include "host/elements/shells/Slabs.h"
#include "module/export/geometry/FaceLoops.h"
#include "module/toolkit/PublicCall.h"

namespace {

// A side of the part, with a point of its plane in the middle of its outline.
Err readSide(const Face& face, HostBoundaryPart& side) {
    const XYZ normal = face.getOutwardNormal();
    const std::vector<FaceOutline> outlines = getOutlines(face);
    if (!face.isPlanar() || outlines.empty() || std::abs(normal.z) < kTolerance) return 1;
    side = {&face, convertEdgeLoopToCurveLoop(*outlines[0].outer), {}, normal};
    const BBox box = side.outline.getBBox();
    const XYZ middle = (box.min + box.max) / 2, &onPlane = face.getPlane().getOrigin();
    side.origin = middle + XYZ(0, 0, vecDot(onPlane - middle, normal) / normal.z);
    return 0;
}

Err readSides(const std::vector<const Face*>& faces, std::vector<HostBoundaryPart>& sides) {
    for (const Face* face : faces)
        if (Err err = readSide(*face, sides.emplace_back())) return err;
    return 0;
}

bool areOpposite(const HostBoundaryPart& a, const HostBoundaryPart& b) {
    const XYZ way = b.origin - a.origin;
    return vecsAreParallel(a.normal, b.normal) && std::hypot(way.x, way.y) <= kVertexTolerance;
}

}  // namespace

bool canSupportHostBoundary(const Element& element, HostBoundary& boundary) {
    boundary = {};
    if (dynamic_cast<const Ceiling*>(&element) || dynamic_cast<const FaceRoof*>(&element)) return false;
    const auto* const slab = dynamic_cast<const Slab*>(&element);
    if (!slab) {
        dbgWarn("IFC: Unsupported element in canSupportHostBoundary");
        return false;
    }
    const bool isDrawnAtTop = dynamic_cast<const CeilingAndFloor*>(slab) != nullptr;
    std::vector<const Face*> drawn, others;
    std::vector<HostBoundaryPart> parts, opposite;
    if (slab->getTopOrBottomFaces(isDrawnAtTop, drawn) || slab->getTopOrBottomFaces(!isDrawnAtTop, others) ||
        drawn.size() != others.size() || readSides(drawn, parts) || readSides(others, opposite)) return false;

    for (HostBoundaryPart& part : parts) {
        const auto partner = std::ranges::find_if(opposite, [&](const HostBoundaryPart& other) { return areOpposite(part, other); });
        if (partner == opposite.end()) return false;
        const double thickness = std::abs((partner->origin.z - part.origin.z) * part.normal.z);
        if (&part != &parts[0] && std::abs(thickness - boundary.thickness) > kVertexTolerance) return false;
        boundary.thickness = thickness;
        part.normal = partner->normal;
        opposite.erase(partner);
    }
    boundary.parts = std::move(parts);
    return true;
}

Err computeRoofProjectedArea(const Element& element, double& area) {
    const auto* const roof = dynamic_cast<const RoofBase*>(&element);
    std::vector<const Face*> faces;
    if (!roof || roof->getTopOrBottomFaces(true, faces)) return 1;
    area = 0;
    for (const Face* face : faces)
        for (const FaceOutline& outline : getOutlines(*face))
            area += std::abs(convertEdgeLoopToCurveLoop(*outline.outer).getAreaVector().z);
    return 0;
}

double ExporterIFCUtils::computeRoofProjectedArea(const Element* element) {
    requireArgument(element, "pElem");
    double area = 0;
    return ::computeRoofProjectedArea(*element, area) ? 0 : area;
}
