// Reads shapes that a file defines once and shows many times.
#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/TransformationOperator.h"
#include "module/import/shapes/curves/Points.h"

Err processIFCMappedItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    const IFCAnyHandle map = item.get("MappingSource"), transform = item.get("MappingTarget");
    const IFCAnyHandle representation = map.hasValue() ? map.get("MappedRepresentation") : map;
    if (!representation.hasValue() || !transform.hasValue()) return refuseWithoutValue(item, kSomeAttribute);

    auto* const instance = dynamic_cast<IFCImportInstanceData*>(target.record);
    IFCImportTrfScope scope(session);
    if (processIFCCartesianTransformationOperator(transform, scope)) return kNotImported;
    const IFCAnyHandle origin = map.get("MappingOrigin");
    if (origin.hasValue() && processIFCAxis2Placement(origin, scope)) return kNotImported;

    if (instance) {
        instance->trf = getLocalFrame(session.getImportInfoIFC());
        instance->representation = representation;
        return 0;
    }
    ShapeTarget innerTarget = target;
    innerTarget.axisScales = scope.getAxisScales();
    innerTarget.isMapped = true;
    const Err err = processIFCRepresentation(representation, session, innerTarget);
    // The user has been warned of problems in the shape itself. kUnsupported prevents another warning for each item
    // that shows it.
    return err == 0 || err == kImportCancelled ? err : Err(kUnsupported);
}
