#include "host/geometry/solids/Profile.h"

#include "host/geometry/curves/GSplines.h"

namespace {

void appendParts(const GCurve& curve, CurveLoop& loop) {
    const double start = curve.getEndParam(0), end = curve.getEndParam(1);
    if (curve.curveType() == CurveType::PolyLine) {
        const std::vector<XYZ> points = curve.evaluateTessPnts();
        for (std::size_t i = 1; i < points.size(); ++i)
            loop.append(std::make_unique<GLine>(points[i - 1], points[i], curve.getId()));
    } else if (curve.curveType() == CurveType::PolyCurve) {
        const auto& parts = static_cast<const GPolyCurve&>(curve).getCurves();
        for (std::size_t i = 0; i < parts.size(); ++i) {
            const double from = std::max(start - i, 0.), to = std::min(end - i, 1.);
            if (!(from < to)) continue;
            std::unique_ptr<GCurve> part = parts[i]->copy();
            const double partStart = part->getEndParam(0), partRange = part->getEndParam(1) - partStart;
            part->boundCurve(partStart + from * partRange, partStart + to * partRange);
            part->setId(curve.getId());
            appendParts(*part, loop);
        }
    } else {
        loop.append(curve);
    }
}

}    // namespace

CurveLoop splitForEdges(const CurveLoop& loop) {
    CurveLoop parts(loop.isOpen());
    for (const GCurve& curve : loop) appendParts(curve, parts);
    if (parts.numCurves() != 1 || loop.isOpen()) return parts;

    CurveLoop halves;
    std::unique_ptr<GCurve> first = parts[0].copy(), second = parts[0].copy();
    const double start = first->getEndParam(0), end = first->getEndParam(1), middle = (start + end) / 2;
    first->boundCurve(start, middle);
    second->boundCurve(middle, end);
    halves.append(std::move(first));
    halves.append(std::move(second));
    return halves;
}

ProfileMeasures measureProfile(std::span<const CurveLoop> loops, const XYZ& normal) {
    ProfileMeasures measures;
    if (loops.empty() || loops[0].isEmpty()) return measures;
    // Adds up triangles from one corner to each small piece of the boundary. Clockwise triangles count as negative.
    const XYZ origin = loops[0].first()->getEnd(0);
    XYZ moment;
    for (const CurveLoop& loop : loops) {
        for (const GCurve& curve : loop) {
            measures.area += vecDot(curve.sweptArea(origin), normal);
            if (curve.curveType() == CurveType::Line) {
                const XYZ a = curve.getEnd(0) - origin, b = curve.getEnd(1) - origin;
                moment += (a + b) * (vecDot(vecCross(a, b), normal) / 6);
                continue;
            }
            const double start = curve.getEndParam(0), paramRange = curve.getEndParam(1) - start;
            moment += integrate([&](double t) {
                const XYZ p = curve.pointAt(start + t * paramRange) - origin;
                return p * (vecDot(vecCross(p, curve.derivativeAt(start + t * paramRange)), normal) * paramRange / 3);
            });
        }
    }
    measures.centroid = measures.area != 0 ? origin + moment / measures.area : origin;
    return measures;
}
