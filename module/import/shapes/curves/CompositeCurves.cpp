// Reads chains of curves. Some programs write them in order but with wrong directions, so these are determined anew.
#include "host/base/Err.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/curves/CurveReaders.h"

namespace {

Err processIFCCompositeCurveSegment(const IFCAnyHandle& segment, CurveLoop& loop, ImportSession& session) {
    CurveLoop piece(true);
    const IFCAnyHandle curve = segment.get("ParentCurve");
    const auto read = curve.isType(IFCEntityType::IfcPolyline) ? readOpenPolyline : processIFCCurve;
    if (Err err = read(curve, piece, session)) return err;
    EDMBoolean sameSense;
    segment.get("SameSense", sameSense);
    if (sameSense.hasValue() && !sameSense.isTrue()) piece.flip();
    for (const GCurve& curve : piece) loop.append(curve);
    return 0;
}

// Reverses curves until their ends are as near as possible. In doubt, the directions of the file stay.
void orientCurves(CurveLoop& chain) {
    for (int i = 1; i < chain.numCurves(); ++i) {
        GCurve &before = chain[i - 1], &curve = chain[i];
        double smallestGap = vecDist(before.getEnd(1), curve.getEnd(0)) - kVertexTolerance;
        bool reversesBefore = false, reversesCurve = false;
        // Of the earlier curves, only the first can still be reversed.
        for (const int end : {1, 0}) {
            for (const int start : {0, 1}) {
                const double gap = vecDist(before.getEnd(end), curve.getEnd(start));
                if (gap >= smallestGap || (end == 0 && i > 1)) continue;
                smallestGap = gap, reversesBefore = end == 0, reversesCurve = start == 1;
            }
        }
        if (reversesBefore) before.flip();
        if (reversesCurve) curve.flip();
    }
}

// Closes the gap between curve `i` and the one before it, or the last one if `i` is 0. Fails if the gap is too wide.
Err closeGap(CurveLoop& chain, int i) {
    const int before = (i > 0 ? i : chain.numCurves()) - 1;
    const XYZ end = chain[before].getEnd(1), start = chain[i].getEnd(0);
    const double gap = vecDist(end, start);
    if (gap <= kVertexTolerance) return 0;
    if (gap > kWidestGap) return kNotImported;
    const auto canMove = [gap](const GCurve& curve) {
        return curve.curveType() == CurveType::Line && vecDist(curve.getEnd(0), curve.getEnd(1)) > 10 * gap;
    };
    if (canMove(chain[before])) static_cast<GLine&>(chain[before]) = GLine(chain[before].getEnd(0), start);
    else if (canMove(chain[i])) static_cast<GLine&>(chain[i]) = GLine(end, chain[i].getEnd(1));
    else chain.insertAfter(before, std::make_unique<GLine>(end, start));
    return 0;
}

// Closes a chain that ends near its start. The gap may be wider in a long chain. Other chains stay open.
void closeOutline(CurveLoop& chain) {
    if (chain.numCurves() < 2 || !closeGap(chain, 0)) return;
    const XYZ end = chain.last()->getEnd(1), start = chain.first()->getEnd(0);
    double length = 0;
    for (const GCurve& curve : chain) length += curve.approxLength();
    if (vecDist(end, start) < length / 200) chain.append(GLine(end, start));
}

Err connectCurves(CurveLoop& chain, bool isOutline) {
    orientCurves(chain);
    for (int i = 1; i < chain.numCurves(); ++i)
        if (Err err = closeGap(chain, i)) return err;
    if (isOutline) closeOutline(chain);
    chain.updateCurveLoopOpenStatus();
    return 0;
}

// Whether both are arcs of one circle, and the second begins where the first ends.
bool continuesArc(const GCurve& first, const GCurve& second) {
    const auto isArc = [](const GCurve& curve) { return curve.curveType() == CurveType::Arc && curve.isBound(); };
    if (!isArc(first) || !isArc(second)) return false;
    const auto &a = static_cast<const GArc&>(first), &b = static_cast<const GArc&>(second);
    return almostEqual(a.getRadius(), b.getRadius()) && vecAlmostEqual(a.getCenter(), b.getCenter()) &&
           vecAlmostEqual(a.getNorm(), b.getNorm()) && vecDist(a.getEnd(1), b.getEnd(0)) <= kVertexTolerance;
}

// Joins arcs of one circle: four quarters are a round column, not a prism with four sides.
void mergeArcs(CurveLoop& loop) {
    CurveLoop merged(loop.isOpen());
    for (const GCurve& curve : loop) {
        if (merged.isEmpty() || !continuesArc(*merged.last(), curve)) {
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

}    // namespace

Err processIFCCompositeCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session) {
    std::vector<IFCAnyHandle> segments;
    curve.get("Segments", segments);
    CurveLoop chain(true);
    for (const IFCAnyHandle& segment : segments) {
        const Err err = processIFCCompositeCurveSegment(segment, chain, session);
        if (err && err != kDegenerateCurve) return err;
    }
    if (chain.isEmpty()) {
        const ImportText reason = segments.empty() ? IDS_IFC_NO_SEGMENTS : IDS_IFC_SEGMENTS_DEGENERATE;
        session.getWarnings().add(reason, curve.stepId());
        return kDegenerateCurve;
    }
    if (connectCurves(chain, !loop.isOpen())) {
        giveDisconnectedCurveWarning(curve);
        return kNotImported;
    }
    mergeArcs(chain);
    loop = std::move(chain);
    return loop.aggregateAdjacentCurves();
}
