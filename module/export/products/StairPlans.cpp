#include "module/export/products/StairPlans.h"

#include <algorithm>

#include "IFCLabel.h"
#include "host/document/model/ADocument.h"
#include "module/export/geometry/LoopCurves.h"
#include "module/export/geometry/ShapeRepresentations.h"

namespace {

using Curves = std::vector<std::unique_ptr<GCurve>>;

bool addCurve(const Stairs_Legacy& stairs, ElementId id, Curves& curves) {
    const auto* const curveElement = stairs.getDocument()->getElementAs<CurveElem>(id);
    if (!curveElement || !curveElement->getCurve()) return false;
    curves.push_back(curveElement->getCurve()->copy());
    return true;
}

// Returns the boundary lines of the landing after a run. On each side of the stairs, they are drawn between the lines
// of the two runs.
std::vector<ElementId> getLegacyStairsLandingBoundaryIds(const Stairs_Legacy& stairs, int run) {
    const StairsRun &runBefore = stairs.get().runs[run], &runAfter = stairs.get().runs[run + 1];
    std::vector<ElementId> landingLines;
    for (const int side : {0, 1}) {
        const std::vector<ElementId>& lines = stairs.get().boundaryIds[side];
        const auto isRunBoundary = [&](ElementId id) {
            return id == runBefore.boundaryIds[side] || id == runAfter.boundaryIds[side];
        };
        const auto first = std::ranges::find_if(lines, isRunBoundary);
        if (first == lines.end()) continue;
        landingLines.insert(landingLines.end(), first + 1, std::find_if(first + 1, lines.end(), isRunBoundary));
    }
    return landingLines;
}

CurveLoop drawOutline(const Stairs_Legacy& stairs, const StairPartIndex& index) {
    const std::vector<StairsRun>& runs = stairs.get().runs;
    const StairsRun& run = runs[index.run];
    std::vector<ElementId> lines{run.boundaryIds[0], run.boundaryIds[1]};
    if (index.isLanding) lines = getLegacyStairsLandingBoundaryIds(stairs, index.run);
    const StairsRun& endRun = index.isLanding ? runs[index.run + 1] : run;
    if (run.riserIds.empty() || endRun.riserIds.empty()) return {};
    lines.insert(lines.end(), {run.riserIds.back(), endRun.riserIds.front()});

    Curves curves;
    for (const ElementId line : lines)
        if (!addCurve(stairs, line, curves)) return {};
    std::vector<CurveLoop> closed, open;
    chainCurves(std::move(curves), closed, &open);
    if (closed.size() != 1 || !open.empty()) return {};
    if (!closed[0].isCCW(kUp)) closed[0].flip();
    return std::move(closed[0]);
}

// Returns the walking lines that no run refers to. Older sketches have them on landings. If there is only one landing,
// they belong to it; otherwise, the result is empty.
std::vector<ElementId> findStrayWalkingLines(const Stairs_Legacy& stairs) {
    std::vector<ElementId> strayLines;
    const auto* const sketch = stairs.getDocument()->getElementAs<Sketch>(stairs.get().sketchId);
    if (!sketch || stairs.get().runs.size() != 2) return strayLines;
    const auto isUsedByRun = [&](ElementId id) {
        return std::ranges::any_of(stairs.get().runs, [&](const StairsRun& run) {
            return run.walkingLineId == id ||
                   std::ranges::find(run.landingWalkingLineIds, id) != run.landingWalkingLineIds.end();
        });
    };
    for (const ElementId id : sketch->getCurveIds()) {
        const StairsCurveData* const data = asStairsCurveData(stairs.getDocument()->getElement(id));
        if (data && data->kind == StairsCurveData::WalkingLine && !isUsedByRun(id)) strayLines.push_back(id);
    }
    return strayLines;
}

CurveLoop drawWalkingLine(const Stairs_Legacy& stairs, const StairPartIndex& index) {
    const StairsRun& run = stairs.get().runs[index.run];
    std::vector<ElementId> lines{run.walkingLineId};
    if (index.isLanding) {
        lines = findStrayWalkingLines(stairs);
        lines.insert(lines.begin(), run.landingWalkingLineIds.begin(), run.landingWalkingLineIds.end());
    }
    Curves curves;
    for (const ElementId line : lines)
        if (!addCurve(stairs, line, curves)) return {};
    std::vector<CurveLoop> closed, open;
    chainCurves(std::move(curves), closed, &open);
    return closed.empty() && open.size() == 1 ? std::move(open[0]) : CurveLoop();
}

}    // namespace

StairPlan drawStairPlan(const Stairs_Legacy& stairs, const StairPartIndex& index) {
    return {drawOutline(stairs, index), drawWalkingLine(stairs, index)};
}

void createStairFlightPlanRepresentations(ExportSession& session, const Stairs_Legacy& stairs, const StairPlan& plan,
                                          IFCAnyHandle& footPrint, IFCAnyHandle& walkingLine) {
    std::set<IFCAnyHandle> sides;
    for (const GCurve& side : plan.outline) sides.insert(createFlatCurve(session, side));
    if (!sides.empty())
        footPrint =
            createOrExtendShapeRepresentation(session, stairs, session.get3DContextHandle("FootPrint"), "FootPrint",
                                              "GeometricSet", {session.getFileOwner().createGeometricSet(sides)});
    if (const IFCAnyHandle line = createCurveFromCurveLoop(session, plan.walkingLine, Plane(), kUp); line.hasValue())
        walkingLine = createOrExtendShapeRepresentation(session, stairs, session.get3DContextHandle("Axis"), "Axis",
                                                        "Curve2D", {line});
}
