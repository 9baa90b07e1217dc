#include "module/import/products/ParametricWindows.h"

#include "module/common/CurveLoopShapes.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/shapes/curves/Curves.h"

namespace {

// The outline of the opening from the front, moved back or forth to the product's origin. The window is extruded from
// there, normally along the product's y axis.
struct WindowOpening {
    CurveLoop outline;
    XYZ direction;
    double start = 0, depth = 0;
};

// Returns the front of a box that is extruded vertically, as some programs write openings.
std::optional<WindowOpening> findFrontOfVerticalBox(const IFCExtrusion& opening) {
    std::array<int, 4> corners;
    if (!isRectangularCurveLoop(opening.loops, corners)) return {};
    for (const GCurve& side : opening.loops[0])
        if (const XYZ along = side.evaluate(0, true).tangent; !almostEqual(std::abs(along.x) + std::abs(along.y), 1))
            return {};
    const auto [min, max] = getExtent(opening);
    CurveLoop outline =
        CurveLoop::polygon({{min.x, 0, min.z}, {min.x, 0, max.z}, {max.x, 0, max.z}, {max.x, 0, min.z}});
    return WindowOpening{std::move(outline), {0, 1, 0}, min.y, max.y - min.y};
}

std::optional<WindowOpening> findOpening(const DoorWindowData& product) {
    const std::vector<IFCImportExtrusionData>& solids = product.openings.solids.getAllExtrusions();
    if (solids.size() != 1 || !product.openings.hasUncutExtrusionsOnly()) return {};
    const IFCExtrusion& solid = solids[0].getBody();
    if (solid.isOblique() || solid.loops.size() != 1) return {};
    if (vecsAreParallel(solid.direction, kUp) && vecsAreParallel(product.trf.vector(solid.direction), kUp))
        return findFrontOfVerticalBox(solid);
    WindowOpening opening{solid.loops[0], solid.direction, -product.placementOffset, solid.depth};
    opening.outline.move(solid.direction * product.placementOffset);
    if (solid.direction.y >= -kTolerance) return opening;
    opening.direction = -solid.direction;
    opening.start = product.placementOffset - solid.depth;
    return opening;
}

class BodyBuilder {
public:
    BodyBuilder(const WindowOpening& opening, ProductShape& shape) : opening_(opening), shape_(shape) {}

    // Offsets the outline of the opening inwards. Fails if nothing is left.
    Err insetOpening(double distance, CurveLoop& inset) const {
        BBox box;
        for (const GCurve& side : opening_.outline) box.add(side.getBBox());
        std::array<double, 3> sizes{box.max.x - box.min.x, box.max.y - box.min.y, box.max.z - box.min.z};
        std::ranges::sort(sizes);    // the first is 0 if the outline is perpendicular to an axis
        if (sizes[1] <= 2 * distance + kVertexTolerance) return 1;
        const bool isCCW = isCurveLoopCCW(opening_.outline, opening_.direction);
        return createOffsetCurveLoop(opening_.outline, isCCW ? -distance : distance, opening_.direction, inset);
    }
    Err add(std::vector<CurveLoop> loops, double start, double depth) {
        for (CurveLoop& loop : loops) loop.move(opening_.direction * start);
        const Err err = shape_.solids.addExtrusionData().addBody(
            {.loops = std::move(loops), .direction = opening_.direction, .normal = opening_.direction, .depth = depth});
        if (err) shape_.solids.removeExtrusionData();
        return err;
    }

private:
    const WindowOpening& opening_;
    ProductShape& shape_;
};

Err buildWindow(const DoorWindowData& window, const WindowOpening& opening, BodyBuilder& builder) {
    CurveLoop insideOfLining, glass;
    if (Err err = builder.insetOpening(window.liningThickness, insideOfLining)) return err;
    if (Err err = builder.add({opening.outline, insideOfLining}, 0, window.liningDepth)) return err;
    const WindowPanel panel = window.windowPanels.empty() ? WindowPanel() : window.windowPanels[0];
    if (panel.frameDepth <= 0) return builder.add({insideOfLining}, opening.start, opening.depth);
    // The file doesn't say how deep the sash lies in the frame, so it is placed in the middle. Farther out, it could
    // protrude from the facade.
    const double start = (window.liningDepth - panel.frameDepth) / 2;
    if (Err err = builder.insetOpening(window.liningThickness + panel.frameThickness, glass)) return err;
    if (Err err = builder.add({insideOfLining, glass}, start, panel.frameDepth)) return err;
    return builder.add({glass}, start, panel.frameDepth);
}

}    // namespace

void createWindowParameterGeometry(DoorWindowData& window) {
    const std::optional<WindowOpening> opening = window.liningDepth > 0 ? findOpening(window) : std::nullopt;
    if (!opening) return;
    BodyBuilder builder(*opening, window.body);
    if (buildWindow(window, *opening, builder))
        dbgWarn("IFC: Couldn't create geometry for door/window defined by params.");
}
