// Reads pieces of lines, circles and ellipses. Each of their two ends is given as a point, as a parameter, or as both.
#include "IFCHandleOrValue.h"
#include "host/base/Err.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/curves/BasisCurve.h"
#include "module/import/shapes/curves/CurveReaders.h"
#include "module/import/shapes/curves/Points.h"

namespace {

using Trim = std::vector<IFCHandleOrValue>;

Err getTrimFromPoint(const Trim& trim, const BasisCurve& basis, double tolerance, ImportSession& session, double& t) {
    for (const IFCHandleOrValue& choice : trim) {
        XYZ point;
        if (!choice.getHandle().hasValue()) continue;
        if (Err err = processIFCCartesianPoint(choice.getHandle(), session.getImportInfoIFC(), point)) return err;
        return basis.getParameter(point, tolerance, t);
    }
    return 1;
}

Err getTrimFromParameter(const Trim& trim, const BasisCurve& basis, ImportSession& session, double& t) {
    for (const IFCHandleOrValue& choice : trim) {
        const EDMSelect* value = choice.getValue().getEDMVal();
        if (!value || value->getPrimitiveType() != IFCDataPrimitiveType::Real) continue;
        t = value->asDouble() * (basis.isConic ? session.getAngleScale() : 1);
        return std::isfinite(t) ? 0 : 1;
    }
    return 1;
}

// Takes both ends as points or both as parameters, because points and parameters may not quite agree.
Err getTrims(const Trim (&trims)[2], bool preferPoints, const BasisCurve& basis, ImportSession& session,
             double (&endParameters)[2]) {
    Err result = 1;
    const struct {
        bool usePoints;
        double tolerance;
    } attempts[] = {{preferPoints, kVertexTolerance}, {!preferPoints, kVertexTolerance}, {true, kWidestGap}};
    for (const auto& attempt : attempts) {
        const auto get = [&](const Trim& trim, double& t) {
            return attempt.usePoints ? getTrimFromPoint(trim, basis, attempt.tolerance, session, t)
                                     : getTrimFromParameter(trim, basis, session, t);
        };
        double start, end;
        if (get(trims[0], start) || get(trims[1], end)) continue;
        endParameters[0] = start;
        endParameters[1] = end;
        result = 0;
        // The points of a full circle are equal, but its parameters are 0 and 360.
        if (!almostEqual(start, end)) break;
    }
    return result;
}

// Returns the piece that runs counter-clockwise from one angle to the other, or null if they are equal.
std::unique_ptr<GCurve> getConicPiece(const IFCAnyHandle& curve, const BasisCurve& basis, double from, double to,
                                      ImportSession& session) {
    constexpr double kTurn = 2 * kPi, kRoundingError = 1e-4;    // some files write 2 pi as 6.28319
    double span = to - from;
    if (std::abs(span) <= kTolerance) {
        session.getWarnings().add(IDS_IFC_TRIMS_EQUAL, curve.stepId());
        return nullptr;
    }
    if (span > kTurn + kRoundingError) session.getWarnings().add(IDS_IFC_TRIMS_FULL_TURN, curve.stepId());
    if (span < 0) span = std::fmod(span, kTurn) + kTurn;
    if (span >= kTurn - kTolerance) return basis.getUntrimmedCurve();
    const double start = std::fmod(from, kTurn);
    return basis.getPiece(start, start + span);
}

}    // namespace

Err processIFCTrimmedCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session) {
    BasisCurve basis;
    if (Err err = readBasisCurve(curve.get("BasisCurve"), session, basis)) return err;

    Trim trims[2];
    curve.get("Trim1", trims[0]);
    curve.get("Trim2", trims[1]);
    double endParameters[2];
    const bool preferPoints = curve.getEnum("MasterRepresentation").compareNoCase("CARTESIAN") == 0;
    if (getTrims(trims, preferPoints, basis, session, endParameters)) {
        dbgWarn("IFC: IFCTrimmedCurve #%d has no ends on its basis curve.", curve.stepId());
        return 1;
    }

    EDMBoolean senseAgreement;
    curve.get("SenseAgreement", senseAgreement);
    // The ends of a line already give its direction.
    const bool isReversed = basis.isConic && senseAgreement.hasValue() && !senseAgreement.isTrue();
    if (isReversed) std::swap(endParameters[0], endParameters[1]);
    std::unique_ptr<GCurve> piece = basis.isConic
                                        ? getConicPiece(curve, basis, endParameters[0], endParameters[1], session)
                                        : basis.getPiece(endParameters[0], endParameters[1]);
    if (!piece || piece->isTooShort()) return kDegenerateCurve;
    if (isReversed) piece->flip();
    loop.append(std::move(piece));
    return 0;
}
