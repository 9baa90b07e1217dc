#include "module/export/geometry/RecordSolids.h"

#include "module/export/geometry/ExtrudedSolids.h"

Err createExtrudedSolidFromExtrusionData(ExportSession& session, const IFCExtrusionData& extrusion, IFCAnyHandle& solid) {
    Plane plane;
    if (!extrusion.isDataValid() || extrusion.getLoops()[0].getPlane(plane)) return 1;
    Arr<const CurveLoop*> outlines;
    for (const CurveLoop& loop : extrusion.getLoops()) outlines.push_back(&loop);
    return createExtrudedSolidFromCurveLoop(session, outlines, plane, extrusion.getExtrusionDirection(),
                                            extrusion.getScaledExtrusionSize(), solid);
}
