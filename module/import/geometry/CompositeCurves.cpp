// Curves head to tail. Writers list them in order but don't always get their directions right, so these are found anew.
#include "module/import/geometry/CurveReaders.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportResult.h"

namespace {

Err processIFCCompositeCurveSegment(const IFCAnyHandle& segment, CurveLoop& loop, ImporterIFC& importer) {
    CurveLoop piece(true);
    if (Err err = processIFCCurve(segment.get("ParentCurve"), piece, importer)) return err;
    EDMBoolean sameSense;
    segment.get("SameSense", sameSense);
    if (sameSense.hasValue() && !sameSense.isTrue()) piece.flip();
    for (const GCurve& curve : piece) loop.append(curve);
    return 0;
}

// Both on one circle, the second where the first ends.
bool goesOn(const GCurve& first, const GCurve& second) {
    const auto isArc = [](const GCurve& curve) { return curve.curveType() == CurveType::Arc && curve.isBound(); };
    if (!isArc(first) || !isArc(second)) return false;
    const auto &a = static_cast<const GArc&>(first), &b = static_cast<const GArc&>(second);
    return almostEqual(a.getRadius(), b.getRadius()) && vecAlmostEqual(a.getCenter(), b.getCenter()) &&
           vecAlmostEqual(a.getNorm(), b.getNorm()) && vecDist(a.getEnd(1), b.getEnd(0)) <= kVertexTolerance;
}

// Four quarters of a circle are one circle: a column, not a prism of four sides.
void mergeArcs(CurveLoop& loop) {
    CurveLoop merged(loop.isOpen());
    for (const GCurve& curve : loop) {
        if (merged.isEmpty() || !goesOn(*merged.last(), curve)) {
            merged.append(curve);
            continue;
        }
        GCurve& arc = *merged.last();
        const double end = arc.getEndParam(1) + curve.getEndParam(1) - curve.getEndParam(0);
        if (end - arc.getEndParam(0) > 2 * kPi - kTolerance) arc.unBoundCurve();
        else arc.setEndParam(1, end);
    }
    loop = std::move(merged);
}

}  // namespace

Err processIFCCompositeCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImporterIFC& importer) {
    Arr<IFCAnyHandle> segments;
    curve.get("Segments", segments);
    CurveLoop chain(true);
    for (const IFCAnyHandle& segment : segments) {
        const Err err = processIFCCompositeCurveSegment(segment, chain, importer);
        if (err && err != kDegenerateCurve) return err;
    }
    if (chain.isEmpty()) {
        const ResourceId reason = segments.empty() ? IDS_IFC_NO_SEGMENTS : IDS_IFC_SEGMENTS_DEGENERATE;
        importer.addUserWarning(loadAndFormatResourceString(reason, curve.stepId()));
        return kDegenerateCurve;
    }
    if (chain.flipCurvesToMakeContinuous()) {
        giveDisconnectedCurveWarning(curve);
        return kNotImported;
    }
    chain.updateOpenStatus();
    mergeArcs(chain);
    loop = std::move(chain);
    return loop.aggregateAdjacentCurves();
}
