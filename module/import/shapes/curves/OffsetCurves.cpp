#include "host/base/Err.h"
#include "module/import/shapes/curves/CurveReaders.h"
#include "module/import/shapes/curves/Points.h"

// Returns the normal that tells left from right. It is reversed in mirrored frames.
static Err getOffsetNormal(const IFCAnyHandle& curve, const ItfImportInfo& info, XYZ& normal) {
    normal = info.transformVectorIfNecessary({0, 0, 1});
    if (curve.isType(IFCEntityType::IfcOffsetCurve3D))
        if (Err err = processIFCDirection(curve.get("RefDirection"), info, normal)) return err;
    const XYZ x = toFeet(info, {1, 0, 0}), y = toFeet(info, {0, 1, 0}), z = toFeet(info, {0, 0, 1});
    if (vecDot(z, vecCross(x, y)) < 0) normal = -normal;
    return 0;
}

Err createOffsetCurveLoop(const CurveLoop& loop, double distance, const XYZ& normal, CurveLoop& offsetLoop) {
    CurveLoop newLoop(loop.isOpen());
    for (const GCurve& part : loop) {
        std::unique_ptr<GCurve> offsetPart = part.offset(distance, normal);
        if (!offsetPart) return kDegenerateCurve;
        newLoop.append(std::move(offsetPart));
    }
    if (Err err = newLoop.trimCurvesToNbrs()) return err;
    offsetLoop = std::move(newLoop);
    return 0;
}

Err readOffsetCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session) {
    CurveLoop basis(loop.isOpen());
    if (Err err = processIFCCurve(curve.get("BasisCurve"), basis, session)) return err;
    const ItfImportInfo& info = session.getImportInfoIFC();
    const double distance = vecLength(toFeet(info, {curve.getReal("Distance"), 0, 0}));
    XYZ normal;
    if (Err err = getOffsetNormal(curve, info, normal)) return err;
    if (!std::isfinite(distance)) return kNotImported;

    // In files, positive distances are to the left, and in the host to the right.
    const double toTheRight = curve.getReal("Distance") > 0 ? -distance : distance;
    return createOffsetCurveLoop(basis, toTheRight, normal, loop);
}
