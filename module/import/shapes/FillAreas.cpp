// Reads hatched and coloured areas of drawings.
#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/curves/Curves.h"
#include "module/import/shapes/styles/StyledItems.h"

// Reads the outline of an area or of a hole in it. An open one is refused, not closed as elsewhere: it may be a line
// with a fill that never showed, and closing it could hide half of the drawing.
static Err readBoundary(const IFCAnyHandle& curve, const IFCAnyHandle& area, ImportSession& session,
                        std::vector<CurveLoop>& loops) {
    CurveLoop asDrawn(true);
    if (Err err = processIFCCurve(curve, asDrawn, session)) return err;
    if (!asDrawn.isOpen()) {
        std::vector<CurveLoops> parts;
        if (Err err = appendClosedCurveLoop(curve, session, parts)) return err;
        for (CurveLoops& part : parts) std::ranges::move(part, std::back_inserter(loops));
        return 0;
    }
    dbgWarn("IFC: Open IfcCurve (#%d) in IfcAnnotationFillArea (#%d) boundary.", curve.stepId(), area.stepId());
    return kNotImported;
}

// Returns the plane, with the drawing's axes if the two are coplanar, so that hatches don't follow the first side of
// the outline.
static Plane alignWithDrawing(const Plane& plane, ImportSession& session) {
    const Trf drawingFrame = IFCImportTrfScope(session).getTrf();
    const bool isInDrawing = vecsAreParallel(drawingFrame.z, plane.getNorm()) &&
                             std::abs(plane.signedDistance(drawingFrame.origin)) < kVertexTolerance;
    return isInDrawing
               ? Plane(drawingFrame.x, drawingFrame.y, vecCross(drawingFrame.x, drawingFrame.y), drawingFrame.origin)
               : plane;
}

Err processIFCAnnotationFillArea(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    auto* const drawing = dynamic_cast<IFCImportCurveFillTextData*>(target.record);
    if (!drawing && !target.group) return kNotImported;
    IFCHandleSet boundaries;
    item.getIfExist("Boundaries", boundaries);    // IFC2x2 doesn't say which is the outline
    std::vector<CurveLoop> loops;
    if (boundaries.empty()) {
        if (Err err = readBoundary(item.get("OuterBoundary"), item, session, loops)) return err;
        item.get("InnerBoundaries", boundaries);
    }
    for (const IFCAnyHandle& boundary : boundaries)
        if (Err err = readBoundary(boundary, item, session, loops)) return err;

    Plane plane;
    auto area = std::make_unique<Geometry>();
    if (loops[0].getPlane(plane)) return kNotImported;
    Face* const face = area->addFace(loops, alignWithDrawing(plane, session));
    if (!face) return kNotImported;
    processIFCStyledByItem(item, session, StyleKind::FillArea, {.face = face});
    if (drawing) drawing->fills.push_back(std::move(area));
    else target.group->attachSubNode(std::move(area));
    return 0;
}
