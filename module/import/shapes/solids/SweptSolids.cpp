// Reads solids whose profile is swept along a curve on a surface, such as gutters, rails and mouldings. The x axis of
// the profile points along the surface normal.
#include <algorithm>

#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "host/geometry/solids/Solids.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/curves/BasisCurve.h"
#include "module/import/shapes/curves/Curves.h"
#include "module/import/shapes/curves/Points.h"
#include "module/import/shapes/profiles/Profiles.h"
#include "module/import/shapes/solids/LocalFrameScope.h"

namespace {

// Reads the path. Bounded curves are used whole, because programs count the parameters of composite ones differently.
Err readDirectrix(const IFCAnyHandle& solid, ImportSession& session, CurveLoop& path) {
    const IFCAnyHandle directrix = solid.get("Directrix");
    if (directrix.isType(IFCEntityType::IfcBoundedCurve)) return processIFCCurve(directrix, path, session);
    BasisCurve basis;
    if (Err err = readBasisCurve(directrix, session, basis)) return err;
    const double parameterScale = basis.isConic ? session.getAngleScale() : 1;
    const double start = parameterScale * solid.getReal("StartParam"), end = parameterScale * solid.getReal("EndParam");
    // More than one turn would count the same volume again.
    std::unique_ptr<GCurve> piece =
        basis.getPiece(start, basis.isConic ? std::clamp(end, start - 2 * kPi, start + 2 * kPi) : end);
    if (!piece || piece->isTooShort()) return kDegenerateCurve;
    path.append(std::move(piece));
    path.updateCurveLoopOpenStatus();
    return 0;
}

// Returns the surface normal at the start of the path. `tangent` is the direction of the path there.
Err readSurfaceNormal(const IFCAnyHandle& surface, const XYZ& tangent, ImportSession& session, XYZ& normal) {
    IFCImportTrfScope scope(session);
    const bool isPlane = surface.isType(IFCEntityType::IfcPlane);
    if (!isPlane && !surface.isType(IFCEntityType::IfcSurfaceOfLinearExtrusion))
        return leaveOut(surface, session.getWarnings());
    if (processIFCAxis2Placement(surface.get("Position"), scope)) return kNotImported;
    normal = scope.getTrf().z;
    if (isPlane) return 0;
    XYZ extrusionDirection;
    if (processIFCDirection(surface.get("ExtrudedDirection"), session.getImportInfoIFC(), extrusionDirection))
        return kNotImported;
    normal = vecCross(tangent, extrusionDirection);
    return 0;
}

// Returns the transform that moves a profile from its placement to the start of the path.
Err getTransformToPath(const Trf& profilePlacement, const CurveLoop& path, const IFCAnyHandle& surface,
                       ImportSession& session, Trf& toPath) {
    XYZ x, z = path.first()->evaluate(0, true).tangent;
    if (vecUnit(z)) return kNotImported;
    if (Err err = readSurfaceNormal(surface, z, session, x)) return err;
    x -= z * vecDot(x, z);
    if (vecUnit(x)) return kNotImported;
    Trf toProfile = profilePlacement;
    if (toProfile.invert()) return kNotImported;
    toPath = Trf::concatTrf({x, vecCross(z, x), z, path.first()->getEnd(0)}, toProfile);
    return 0;
}

}    // namespace

Err processIFCSurfaceCurveSweptAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    if (!target.group) return kNotImported;
    const IFCAnyHandle profile = item.get("SweptArea"), surface = item.get("ReferenceSurface"),
                       position = item.get("Position");
    if (!profile.hasValue() || !surface.hasValue() || !item.get("Directrix").hasValue())
        return refuseWithoutValue(item, kSomeAttribute);
    const LocalFrameScope localFrame(session);
    IFCImportTrfScope scope(session);
    if (position.hasValue() && processIFCAxis2Placement(position, scope)) return kNotImported;

    CurveLoop path(true);
    std::vector<CurveLoop> loops;
    Trf toPath;
    if (Err err = readDirectrix(item, session, path)) return err;
    if (Err err = getTransformToPath(scope.getTrf(), path, surface, session, toPath)) return err;
    if (Err err = processIFCProfileDef(profile, scope.getTrf().z, session, loops)) return err;
    for (CurveLoop& loop : loops)
        if (loop.transform(toPath)) return kSweepFailed;
    auto solid = std::make_unique<Geometry>();
    if (createSweptSolid(path, loops, *solid) || localFrame.place(*solid)) return kSweepFailed;
    target.group->attachSubNode(std::move(solid));
    return 0;
}
