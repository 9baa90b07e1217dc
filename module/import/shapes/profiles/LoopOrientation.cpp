/*
 * Turns outlines to the wanted direction, after cutting a loop of one closed arc or ellipse into
 * two curves.
 */
#include "module/import/shapes/profiles/LoopOrientation.h"

void orientCurveLoop(CurveLoop& loop, LoopDirection wanted, const XYZ& normal) {
    splitFullCircleLoop(loop);
    if (loop.isCCW(normal) != (wanted == LoopDirection::CounterClockwise)) loop.flip();
}

void splitFullCircleLoop(CurveLoop& loop) {
    constexpr double kMaxGapAngle = kPi / 1800;
    if (loop.numCurves() != 1) return;
    GCurve& curve = loop[0];
    if (curve.curveType() != CurveType::Arc && curve.curveType() != CurveType::Ellipse) return;
    // An unbound curve counts as full, and so does one whose parameters miss a whole turn by up to
    // 0.1 degrees; the two halves then close that gap.
    if (curve.isBound() && std::abs(curve.getEndParam(1) - curve.getEndParam(0) - 2 * kPi) > kMaxGapAngle) return;

    const double start = curve.getEndParam(0);
    std::unique_ptr<GCurve> secondHalf = curve.copy();
    curve.boundCurve(start, start + kPi);
    secondHalf->boundCurve(start + kPi, start + 2 * kPi);
    secondHalf->setId(curve.getId() + 1);
    loop.append(std::move(secondHalf));
}

void normalizeFullCircleLoops(std::span<CurveLoop> loops) {
    for (CurveLoop& loop : loops) splitFullCircleLoop(loop);
}
