#include "module/export/geometry/RecordSolids.h"

#include "IFCProductWrapper.h"
#include "host/base/Diagnostics.h"
#include "host/document/model/ADocument.h"
#include "module/common/ElementLabels.h"
#include "module/common/ElementParameters.h"
#include "module/common/GlobalId.h"
#include "module/common/LocalPlacements.h"
#include "module/export/geometry/ExtrudedSolids.h"
#include "module/export/geometry/ShapeRepresentations.h"
#include "module/export/properties/Quantities.h"
#include "module/export/session/PlacementFrame.h"

// From the lower end: the analysis takes either.
static void extrudeUpwards(std::vector<CurveLoop>& loops, XYZ& direction, double size) {
    const auto isNull = [](double value) { return std::abs(value) <= kVertexTolerance; };
    const double rise = !isNull(direction.z) ? direction.z : !isNull(direction.x) ? direction.x : direction.y;
    const double slope = std::abs(vecDot(vecNormalized(loops[0].getAreaVector()), vecNormalized(direction)));
    if (rise >= 0 || slope <= kTolerance) return;
    for (CurveLoop& loop : loops) loop.move(vecNormalized(direction) * (size / slope));
    direction = -direction;
}

Err createExtrudedSolidFromExtrusionData(ExportSession& session, const IFCExtrusionData& extrusion, IFCAnyHandle& solid) {
    if (!extrusion.isDataValid()) return 1;
    std::vector<CurveLoop> loops = extrusion.getLoops();
    XYZ direction = extrusion.getExtrusionDirection();
    extrudeUpwards(loops, direction, extrusion.getScaledExtrusionSize() / session.getLinearScale());
    Plane plane;
    if (getPlaneAlongLongest(loops[0], direction, plane)) return 1;
    loops = putInOrder(loops, plane, direction);
    std::vector<const CurveLoop*> outlines;
    for (const CurveLoop& loop : loops) outlines.push_back(&loop);
    return createExtrudedSolidFromCurveLoop(session, outlines, plane, direction, extrusion.getScaledExtrusionSize(), solid);
}

void createExtrusionOpeningElements(ExportSession& session, const IFCAnyHandle& elementHandle, const Element& element,
                          std::vector<IFCExtrusionData>& records, const IFCAnyHandle& placement, IFCLevelInfo* storey,
                          IFCProductWrapper& wrapper) {
    if (!elementHandle.hasValue()) return;
    IFCFileOwner& file = session.getFileOwner();
    const PlacementFrame frame(session, placement);    // it may have moved with the body
    for (int number = 1; !records.empty(); records.pop_back()) {
        IFCAnyHandle solid;
        if (createExtrudedSolidFromExtrusionData(session, records.back(), solid)) {
            dbgWarn(DbgSeverity::Serious, "Bad opening in extrusion; not exporting.");
            continue;
        }
        IFCAnyHandleOwner body;
        createShapeRepresentation(session, element, element.getCategoryId(), ShapeKind::SweptSolid, session.get3DContextHandle("Body"), {solid}, body);
        const IFCLabel name = getNameOverride(element, createElementNameLabel(session.getCurrentExporter(), number++));
        const IFCAnyHandle opening = file.createOpeningElement(
            generateIFCGuid(), session.getOwnerHistoryHnd(), name, {}, "Opening", copyLocalPlacement(file, placement),
            file.createProductDefinitionShape({}, {}, {body.relinquish()}), createElementIdLabel(&element));
        wrapper.addElement(opening, storey, nullptr, true);
        relateVoidsElement(session, elementHandle, opening);
        const IFCExtrusionData& record = records.back();
        if (session.writesQuantities)
            createOpeningQuantities(session, opening, record.getLoops()[0], record.getScaledExtrusionSize() / session.getLinearScale());
    }
}
