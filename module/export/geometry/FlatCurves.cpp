#include "module/export/geometry/FlatCurves.h"

#include "IFCHandleOrValue.h"
#include "host/base/Numbers.h"
#include "module/common/GeometricEntities.h"

// --- projection ------------------------------------------------------------------------------------------------------

Err getTrfToPlane(const Plane& plane, const XYZ& direction, Trf& toPlane) {
    Trf projection, toPlaneCoordinates = plane.getTrf();
    if (Err err = plane.getProjection(direction, projection)) return err;
    if (Err err = toPlaneCoordinates.invert()) return err;
    toPlane = Trf::concatTrf(toPlaneCoordinates, projection);
    return 0;
}

// --- one curve -------------------------------------------------------------------------------------------------------

static bool isConic(const GCurve& curve) {
    return curve.curveType() == CurveType::Arc || curve.curveType() == CurveType::Ellipse;
}

// Returns true for a clockwise arc or ellipse. Its entity runs counter-clockwise, so the file has to say that the curve
// is reversed.
static bool isArcClockwiseInPlane(const GCurve& flat) {
    return isConic(flat) && static_cast<const GConic&>(flat).getNorm().z < -kTolerance;
}

bool isFullCircleOrEllipse(const GCurve& curve) {
    if (!isConic(curve)) return false;
    return !curve.isBound() || curve.getEndParam(1) - curve.getEndParam(0) >= 2 * kPi - kTolerance;
}

// Converts a parameter to degrees, the unit of angles in exported files.
static IFCHandleOrValue toTrimInDegrees(double angle) {
    return IFCHandleOrValue(
        IFCValue::createAsParameterValue(roundMeasure(putInRange(angle, kPi, 2 * kPi) * 180 / kPi)));
}

IFCAnyHandle createConicAt(ExportSession& session, const GConic& conic, const IFCAnyHandle& position) {
    IFCFileOwner& file = session.getFileOwner();
    double a = 0, b = 0;
    conic.getRadii(a, b);
    const auto toMeasure = [&](double radius) {
        return IFCValue::createAsPositiveLengthMeasure(roundMeasure(radius * session.getLinearScale()));
    };
    const IFCAnyHandle basisCurve = conic.curveType() == CurveType::Arc
                                        ? file.createCircle(position, toMeasure(a))
                                        : file.createEllipse(position, toMeasure(a), toMeasure(b));
    if (isFullCircleOrEllipse(conic)) return basisCurve;
    return file.createTrimmedCurve(basisCurve, toTrimInDegrees(conic.getEndParam(0)),
                                   toTrimInDegrees(conic.getEndParam(1)), true, IFCTrimmingPreference::Parameter);
}

static IFCAnyHandle createConic(ExportSession& session, const GConic& conic) {
    IFCFileOwner& file = session.getFileOwner();
    const XYZ center = conic.getCenter() * session.getLinearScale(), x = conic.getXVec();
    return createConicAt(session, conic,
                         file.createAxis2Placement2D(createCartesianPoint2D(file, {center.x, center.y}),
                                                     createSnappedDirection(file, {x.x, x.y})));
}

IFCAnyHandle createFlatCurve(ExportSession& session, const GCurve& flat, const FlatCurveOptions& options) {
    if (isArcClockwiseInPlane(flat)) {
        const std::unique_ptr<GCurve> reversed = flat.copy();
        reversed->flip();
        return createFlatCurve(session, *reversed, options);
    }
    const bool isInSchema = flat.curveType() == CurveType::Arc || (isConic(flat) && session.getSchema().hasEllipses);
    if (isInSchema && !options.tessellateConics) return createConic(session, static_cast<const GConic&>(flat));
    const GCurve* const curve = &flat;
    return createPolylineAlong(session, {&curve, 1}, flat.isClosed(), options.tessellation);
}

// --- several curves --------------------------------------------------------------------------------------------------

static void appendSegment(ExportSession& session, const GCurve& flat, std::vector<IFCAnyHandle>& segments) {
    if (isFullCircleOrEllipse(flat)) {
        // A segment needs two different ends, so a full turn is written as two halves.
        const double start = flat.getEndParam(0);
        for (const double from : {start, start + kPi}) {
            const std::unique_ptr<GCurve> half = flat.copy();
            half->boundCurve(from, from + kPi);
            appendSegment(session, *half, segments);
        }
        return;
    }
    segments.push_back(session.getFileOwner().createCompositeCurveSegment(
        IFCTransitionCode::Continuous, EDMBoolean(!isArcClockwiseInPlane(flat)), createFlatCurve(session, flat)));
}

IFCAnyHandle createCompositeCurve(ExportSession& session, std::span<const GCurve* const> flatCurves) {
    std::vector<IFCAnyHandle> segments;
    for (const GCurve* curve : flatCurves) appendSegment(session, *curve, segments);
    if (segments.empty()) return {};
    const bool isOpen = !vecAlmostEqual(flatCurves.front()->getEnd(0), flatCurves.back()->getEnd(1), kVertexTolerance);
    if (isOpen) segments.back().setEnum("Transition", "DISCONTINUOUS");    // marks the curve as open
    return session.getFileOwner().createCompositeCurve(segments, EDMLogical(IFCLogical::False));
}

IFCAnyHandle createPolylineAlong(ExportSession& session, std::span<const GCurve* const> flatCurves, bool isClosed,
                                 const TessEpsCntrl& tessellation) {
    std::vector<XYZ> points;
    for (const GCurve* curve : flatCurves) {
        const std::vector<XYZ> curvePoints = curve->evaluateTessPnts(tessellation);
        // Consecutive curves share their ends.
        points.insert(points.end(), curvePoints.begin() + (points.empty() ? 0 : 1), curvePoints.end());
    }
    // A polyline of the host is written point by point, even if some are repeated.
    const bool isHostPolyline =
        flatCurves.size() == 1 && flatCurves[0]->curveType() == CurveType::PolyLine && !flatCurves[0]->isTooShort();
    if (!isHostPolyline) {
        const auto repeated =
            std::ranges::unique(points, [](const XYZ& a, const XYZ& b) { return vecAlmostEqual(a, b); });
        points.erase(repeated.begin(), repeated.end());
    }
    if (isClosed && points.size() > 2 && vecDist(points.front(), points.back()) <= kVertexTolerance) points.pop_back();

    std::vector<UV> scaled;
    const double scale = session.getLinearScale();
    for (const XYZ& point : points) scaled.push_back({point.x * scale, point.y * scale});
    return createPolyline2D(session.getFileOwner(), scaled, isClosed ? PolylineEnds::Closed : PolylineEnds::Open);
}
