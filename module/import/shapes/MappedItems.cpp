// Shapes that a file holds once and shows many times.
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
    const IFCAnyHandle map = item.get("MappingSource"), where = item.get("MappingTarget");
    const IFCAnyHandle representation = map.hasValue() ? map.get("MappedRepresentation") : map;
    if (!representation.hasValue() || !where.hasValue()) return refuseWithoutValue(item, kSomeArgument);

    auto* const instance = dynamic_cast<IFCImportInstanceData*>(target.record);
    IFCImportTrfScope scope(session);
    if (processIFCCartesianTransformationOperator(where, scope)) return kNotImported;
    const IFCAnyHandle origin = map.get("MappingOrigin");
    if (origin.hasValue() && processIFCAxis2Placement(origin, scope)) return kNotImported;

    if (instance) {
        instance->trf = getLocalFrame(session.getImportInfoIFC());
        instance->representation = representation;
        return 0;
    }
    ShapeTarget inside = target;
    inside.axisScales = scope.getAxisScales();
    inside.isMapped = true;
    // What is wrong with the shape is told where it stands, and not again for each place where it is shown.
    const Err err = processIFCRepresentation(representation, session, inside);
    return err == 0 || err == kImportCancelled ? err : Err(kUnsupported);
}
