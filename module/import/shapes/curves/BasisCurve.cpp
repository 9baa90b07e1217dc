#include "module/import/shapes/curves/BasisCurve.h"

#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/curves/CurveReaders.h"
#include "module/import/shapes/curves/Points.h"

Err BasisCurve::getParameter(const XYZ& point, double tolerance, double& t) const {
    const XYZ p = point - origin;
    const double uu = vecDot(u, u);
    double parameter = vecDot(p, u) / uu;
    if (isConic) {
        // solves p = a u + b v in the plane of u and v
        const double vv = vecDot(v, v), uv = vecDot(u, v), pu = vecDot(p, u), pv = vecDot(p, v);
        parameter = std::atan2(pv * uu - pu * uv, pu * vv - pv * uv);
    }
    if (!(vecDist(pointAt(parameter), point) <= tolerance)) return 1;
    t = parameter;
    return 0;
}

std::unique_ptr<GCurve> BasisCurve::getUntrimmedCurve() const {
    if (isConic) return GEllipse::fromConjugateRadii(origin, u, v, false, 0, 2 * kPi);
    XYZ direction = u;
    return vecUnit(direction) ? nullptr : std::make_unique<GLine>(false, origin, direction);
}

std::unique_ptr<GCurve> BasisCurve::getPiece(double from, double to) const {
    if (isConic) return GEllipse::fromConjugateRadii(origin, u, v, true, from, to);
    const XYZ start = pointAt(from), end = pointAt(to);
    return vecIsFinite(start) && vecIsFinite(end) ? std::make_unique<GLine>(start, end) : nullptr;
}

static Err processIFCConic(const IFCAnyHandle& conic, ImportSession& session, BasisCurve& basis) {
    const bool isCircle = conic.isType(IFCEntityType::IfcCircle);
    const double a = conic.getReal(isCircle ? "Radius" : "SemiAxis1"), b = isCircle ? a : conic.getReal("SemiAxis2");
    IFCImportTrfScope scope(session);
    if (Err err = processIFCAxis2Placement(conic.get("Position"), scope)) return err;
    const ItfImportInfo& info = session.getImportInfoIFC();
    basis = {true, info.transformPointIfNecessary({}), toFeet(info, {a, 0, 0}), toFeet(info, {0, b, 0})};
    if (!vecIsFinite(basis.origin) || !vecIsFinite(basis.u) || !vecIsFinite(basis.v)) return 1;
    if (std::min(a, b) > 0 && !vecIsNull(basis.u) && !vecIsNull(basis.v)) return 0;
    session.getWarnings().add(IDS_IFC_CIRCLE_TOO_SMALL, conic.stepId(), std::min(a, b));
    return kDegenerateCurve;
}

Err readBasisCurve(const IFCAnyHandle& curve, ImportSession& session, BasisCurve& basis) {
    if (curve.isType(IFCEntityType::IfcCircle) || curve.isType(IFCEntityType::IfcEllipse))
        return processIFCConic(curve, session, basis);
    if (!curve.isType(IFCEntityType::IfcLine)) {
        warnUnhandledEntity(curve);
        return 1;
    }
    basis.isConic = false;
    if (Err err = processIFCCartesianPoint(curve.get("Pnt"), session.getImportInfoIFC(), basis.origin)) return err;
    if (Err err = processIFCVector(curve.get("Dir"), session.getImportInfoIFC(), basis.u)) return err;
    return vecIsNull(basis.u) ? 1 : 0;
}

Err readUntrimmedCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session) {
    BasisCurve basis;
    if (Err err = readBasisCurve(curve, session, basis)) return err;
    std::unique_ptr<GCurve> whole = basis.getUntrimmedCurve();
    if (!whole) return 1;
    loop.append(std::move(whole));
    return 0;
}
