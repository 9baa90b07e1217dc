#include "module/export/geometry/LoopCurves.h"

#include "module/common/CurveLoopShapes.h"

ArcForm getArcForm(const ExportSession& session, const Plane& plane, const XYZ& direction) {
    return !session.getSchema().hasEllipses && !isExtrusionPerpendicular(plane, direction) ? ArcForm::Polyline
                                                                                           : ArcForm::Kept;
}

std::unique_ptr<CurveLoop> projectLoopToPlane(const CurveLoop& loop, const Trf& toPlane) {
    auto flatLoop = std::make_unique<CurveLoop>(loop.isOpen());
    for (const GCurve& curve : loop) {
        if (std::unique_ptr<GCurve> projected = curve.transformed(toPlane)) flatLoop->append(std::move(projected));
        else if (curve.curveType() != CurveType::Line) return nullptr;
    }
    return flatLoop;
}

static IFCAnyHandle createCurveFromCurves(ExportSession& session, std::span<const GCurve* const> flatCurves,
                                          bool isClosed, ArcForm arcForm) {
    if (arcForm == ArcForm::Kept && curveLoopsHaveOnlyLinesAndArcs(flatCurves))
        return createCompositeCurve(session, flatCurves);
    return createPolylineAlong(session, flatCurves, isClosed);
}

IFCAnyHandle createCurveFromFlatLoop(ExportSession& session, const CurveLoop& flat, ArcForm arcForm) {
    std::vector<const GCurve*> curves;
    for (const GCurve& curve : flat) curves.push_back(&curve);
    return createCurveFromCurves(session, curves, !flat.isOpen(), arcForm);
}

IFCAnyHandle createCurveFromCurveLoop(ExportSession& session, const CurveLoop& loop, const Plane& plane,
                                      const XYZ& direction) {
    Trf toPlane;
    if (getTrfToPlane(plane, direction, toPlane)) return {};
    const std::unique_ptr<CurveLoop> flat = projectLoopToPlane(loop, toPlane);
    return flat ? createCurveFromFlatLoop(session, *flat, getArcForm(session, plane, direction)) : IFCAnyHandle();
}
