#include "module/export/products/StairParts.h"

#include <algorithm>

#include "host/document/display/GGroup.h"
#include "host/document/model/ADocument.h"
#include "host/geometry/polygons/Polygon2d.h"
#include "module/export/session/ExportSession.h"

namespace {

// Values of FaceHist::kind that identify the parts of stairs.
constexpr int kStringerKinds[] = {60}, kFlightOrLandingKinds[] = {54, 55, 56, 7, 52};

// Returns whether any face of the solid is of one of these kinds.
bool findStairsTag(const Geometry& solid, std::span<const int> kinds) {
    return std::ranges::any_of(
        solid.faces(), [&](const Face& face) { return std::ranges::find(kinds, face.getHist().kind) != kinds.end(); });
}

Err readPart(const Stairs_Legacy& stairs, const StairPartIndex& index, std::vector<StairPart>& parts) {
    StairPart part{.index = index, .plan = drawStairPlan(stairs, index)};
    const auto getHeights = index.isLanding ? getLegacyStairsLandingHeights : getLegacyStairsRunHeights;
    if (getHeights(stairs, index.run, part.heights) || part.plan.outline.isEmpty()) return 1;
    parts.push_back(std::move(part));
    return 0;
}

Err readParts(const Stairs_Legacy& stairs, StairParts& parts) {
    const int numRuns = static_cast<int>(stairs.get().runs.size());
    for (int i = 0; i < numRuns; ++i) {
        if (Err err = readPart(stairs, {.run = i}, parts.runs)) return err;
        if (i + 1 == numRuns) break;
        if (Err err = readPart(stairs, {.run = i, .isLanding = true}, parts.landings)) return err;
    }
    return 0;
}

bool isInside(const CurveLoop& outline, const XYZ& point) {
    Polygon2d polygon;
    for (const XYZ& corner : outline.tessellate()) polygon.push_back({corner.x, corner.y});
    return locatePoint(polygon, {point.x, point.y}) == PointInPolygon::Inside;
}

// Returns the part at this height, or null. If there are several, as in a solid ramp, the plan decides. The middle of a
// winding flight may be in none of them; then landings come before runs.
StairPart* findPart(StairParts& parts, const XYZ& middle, double height) {
    StairPart* foundPart = nullptr;
    for (std::vector<StairPart>* const partsOfKind : {&parts.landings, &parts.runs}) {
        for (StairPart& part : *partsOfKind) {
            if (height < part.heights.getStart() - kTolerance || height > part.heights.getEnd() + kTolerance) continue;
            if (isInside(part.plan.outline, middle)) return &part;
            if (!foundPart) foundPart = &part;
        }
    }
    return foundPart;
}

double getBaseElevation(const Stairs_Legacy& stairs) {
    const auto* const sketch = stairs.getDocument()->getElementAs<Sketch>(stairs.get().sketchId);
    return sketch ? sketch->getPlane().getOrigin().z : 0;
}

}    // namespace

Err splitStairs(const ExportSession& session, const Stairs_Legacy& stairs, StairParts& parts) {
    const GRep* const graphics = session.getGraphics(stairs);
    StairParts foundParts;
    if (!graphics || !areLegacyStairsRunsConsistent(stairs) || readParts(stairs, foundParts)) return 1;
    const StairsAttributes* const type = stairs.getConstStairsAttributes();
    const bool hasStringers = type && type->get().stringerPosition != 0;
    const double baseElevation = getBaseElevation(stairs);
    ElementShape shape = getSolidsAndMeshesFromGRep(*graphics, session.getCurrentExporter());
    if (shape.isEmpty() || !shape.meshes.empty()) return 1;    // faces of meshes have no FaceHist
    for (std::unique_ptr<Geometry>& solid : shape.solids) {
        BBox box;
        if (solid->computeBBoxes(box)) continue;
        if (hasStringers && findStairsTag(*solid, kStringerKinds)) {
            foundParts.stringers.emplace_back().solids.push_back(std::move(solid));
            continue;
        }
        const XYZ middle = (box.min + box.max) * 0.5;
        StairPart* const part = findStairsTag(*solid, kFlightOrLandingKinds)
                                    ? findPart(foundParts, middle, middle.z - baseElevation)
                                    : nullptr;
        if (!part) return 1;
        part->shape.solids.push_back(std::move(solid));
    }
    parts = std::move(foundParts);
    return 0;
}
