// Bends of pipes, domes, balusters: an outline that was turned about an axis.
#include "host/display/GGroup.h"
#include "host/shapes/Solids.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/geometry/ItemReaders.h"
#include "module/import/geometry/Points.h"
#include "module/import/geometry/Profiles.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportResult.h"

namespace {

struct Axis {
    XYZ origin, direction;
};

Err readAxis(const IFCAnyHandle& axis, const ImportInfoIFC& info, Axis& out) {
    if (processIFCCartesianPoint(axis.get("Location"), info, out.origin)) return kNotImported;
    const IFCAnyHandle direction = axis.get("Axis");
    out.direction = info.transformVectorIfNecessary({0, 0, 1});
    if (direction.hasValue() && processIFCDirection(direction, info, out.direction)) return kNotImported;
    // What turns to the left turns to the right in a mirror, and what is stretched unevenly no longer turns.
    bool isMirrored = false;
    if (!getLocalAxes(info).isConformal(&isMirrored)) return kNotImported;
    if (isMirrored) out.direction = -out.direction;
    return 0;
}

}  // namespace

Err readRevolvedAreaSolid(const IFCAnyHandle& item, ImporterIFC& importer, const ShapeTarget& target) {
    if (!target.group) return kNotImported;
    const IFCAnyHandle profile = item.get("SweptArea"), position = item.get("Position"), axisPlacement = item.get("Axis");
    if (!profile.hasValue() || !axisPlacement.hasValue()) return giveExpectedValueWarning(item, kSomeArgument), kNotImported;
    const ImportInfoIFC& info = importer.getImportInfoIFC();
    IFCImportTrfScope scope(importer.getImportInfo(), 1, info.getContextTol());
    if (position.hasValue() && processIFCAxis2Placement(position, scope)) return kNotImported;

    Axis axis;
    Arr<CurveLoop> loops;
    if (Err err = readAxis(axisPlacement, info, axis)) return err;
    if (Err err = processIFCProfileDef(profile, info.transformVectorIfNecessary({0, 0, 1}), importer, loops)) return err;
    auto solid = std::make_unique<Geometry>();
    const double angle = importer.getAngleScale() * item.getReal("Angle");
    if (createRevolvedSolid(axis.origin, axis.direction, loops, 0, angle, *solid)) return kNotImported;
    target.group->attachSubNode(std::move(solid));
    return 0;
}
