#include <algorithm>

#include "ExporterIFCUtils.h"
#include "IFCHostBoundary.h"
#include "host/base/Diagnostics.h"
#include "host/elements/shells/Slabs.h"
#include "module/export/geometry/FaceLoops.h"
#include "module/toolkit/PublicCall.h"

namespace {

using BoundaryPart = IFCHostBoundary::Part;

// Reads a flat side that isn't vertical. Its origin is the middle of the outline's bounding box, moved vertically into
// the plane of the side.
Err readSide(const Face& face, BoundaryPart& side) {
    const XYZ normal = face.getOutwardNormal();
    const std::vector<FaceOutline> outlines = getOutlines(face);
    if (!face.isPlanar() || outlines.empty() || std::abs(normal.z) < kTolerance) return 1;
    side = {&face, convertEdgeLoopToCurveLoop(*outlines[0].outer), {}, normal};
    const BBox box = side.outline.getBBox();
    const XYZ middle = (box.min + box.max) / 2, &pointInPlane = face.getPlane().getOrigin();
    side.origin = middle + XYZ(0, 0, vecDot(pointInPlane - middle, normal) / normal.z);
    return 0;
}

Err readSides(const Slab& slab, bool isTop, std::vector<BoundaryPart>& sides) {
    std::vector<const Face*> faces;
    if (Err err = slab.getTopOrBottomFaces(isTop, faces)) return err;
    for (const Face* face : faces)
        if (Err err = readSide(*face, sides.emplace_back())) return err;
    return 0;
}

bool areOpposite(const BoundaryPart& a, const BoundaryPart& b) {
    const XYZ offset = b.origin - a.origin;
    return vecsAreParallel(a.normal, b.normal) && std::hypot(offset.x, offset.y) <= kVertexTolerance;
}

// Finds the opposite side of each part, whose normal then replaces the part's own. Fails if a part has no opposite
// side, or if the parts differ in thickness.
Err pairSides(std::vector<BoundaryPart>& parts, std::vector<BoundaryPart> oppositeSides, double& thickness) {
    if (parts.size() != oppositeSides.size()) return 1;
    for (BoundaryPart& part : parts) {
        const auto oppositeSide =
            std::ranges::find_if(oppositeSides, [&](const BoundaryPart& other) { return areOpposite(part, other); });
        if (oppositeSide == oppositeSides.end()) return 1;
        const double partThickness = std::abs((oppositeSide->origin.z - part.origin.z) * part.normal.z);
        if (&part == &parts[0]) thickness = partThickness;
        if (std::abs(partThickness - thickness) > kVertexTolerance) return 1;
        part.normal = oppositeSide->normal;
        oppositeSides.erase(oppositeSide);
    }
    return 0;
}

}    // namespace

bool ExporterIFCUtils::canSupportHostBoundary(const Element* element, double scale, IFCHostBoundary* boundary) {
    requireArgument(element, "element");
    requireArgument(boundary, "boundary");
    *boundary = {};
    if (dynamic_cast<const Ceiling*>(element) || dynamic_cast<const FaceRoof*>(element)) return false;
    const auto* const slab = dynamic_cast<const Slab*>(element);
    if (!slab) {
        dbgWarn("IFC: Unsupported element in canSupportHostBoundary");
        return false;
    }
    const bool isDrawnAtTop = dynamic_cast<const CeilingAndFloor*>(slab) != nullptr;
    std::vector<BoundaryPart> parts, oppositeSides;
    double thickness = 0;
    if (readSides(*slab, isDrawnAtTop, parts) || readSides(*slab, !isDrawnAtTop, oppositeSides) ||
        pairSides(parts, std::move(oppositeSides), thickness))
        return false;
    *boundary = {thickness * scale, std::move(parts)};
    return true;
}
