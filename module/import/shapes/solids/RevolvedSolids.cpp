// Reads revolved solids, such as pipe bends, domes and balusters.
#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "host/geometry/solids/Solids.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/profiles/Profiles.h"
#include "module/import/shapes/solids/LocalFrameScope.h"

namespace {

struct Axis {
    XYZ origin, direction;
};

Err processIFCAxis1Placement(const IFCAnyHandle& axis, const ImportInfoIFC& info, Axis& out) {
    if (processIFCCartesianPoint(axis.get("Location"), info, out.origin)) return kNotImported;
    const IFCAnyHandle direction = axis.get("Axis");
    out.direction = info.transformVectorIfNecessary({0, 0, 1});
    return direction.hasValue() && processIFCDirection(direction, info, out.direction) ? kNotImported : 0;
}

}    // namespace

Err processIFCRevolvedAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    if (!target.group) return kNotImported;
    const IFCAnyHandle profile = item.get("SweptArea"), position = item.get("Position"),
                       axisPlacement = item.get("Axis");
    if (!profile.hasValue() || !axisPlacement.hasValue()) return refuseWithoutValue(item, kSomeAttribute);
    const ImportInfoIFC& info = session.getImportInfoIFC();
    const LocalFrameScope localFrame(session);
    IFCImportTrfScope scope(session);
    if (position.hasValue() && processIFCAxis2Placement(position, scope)) return kNotImported;

    Axis axis;
    if (Err err = processIFCAxis1Placement(axisPlacement, info, axis)) return err;
    const XYZ normal = info.transformVectorIfNecessary({0, 0, 1});
    const double angle = session.getAngleScale() * item.getReal("Angle");
    return readProfileParts(profile, session, [&](const IFCAnyHandle& part) -> Err {
        std::vector<CurveLoops> areas;
        if (Err err = readProfileAreas(part, normal, session, areas)) return err;
        for (CurveLoops& loops : areas) {
            auto solid = std::make_unique<Geometry>();
            if (createRevolvedSolid(axis.origin, axis.direction, loops, 0, angle, *solid) || localFrame.place(*solid))
                return kNotImported;
            target.group->attachSubNode(std::move(solid));
        }
        return 0;
    });
}
