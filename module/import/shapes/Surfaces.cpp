/*
 * Turns bounded planes and extruded curves into geometry for display. The two read functions
 * deliver plain outlines or curves, and the two process functions build a sheet or solid from
 * them. A placement scope is opened before any curve is read, so the surface's own position
 * applies to its curves and ends when the read function returns. Geometry is attached to the
 * target as the last step, so a failure leaves the target's graphics as they were.
 */
#include "module/import/shapes/Surfaces.h"

#include <algorithm>

#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/curves/Curves.h"
#include "module/import/shapes/curves/Points.h"
#include "module/import/shapes/profiles/Profiles.h"

Err readBoundedPlane(const IFCAnyHandle& surface, ImportSession& session, std::vector<CurveLoop>& outlines) {
    const IFCAnyHandle plane = surface.get("BasisSurface");
    if (!plane.isType(IFCEntityType::IfcPlane)) return refuse(plane);
    IFCImportTrfScope scope(session);
    if (processIFCAxis2Placement(plane.get("Position"), scope)) return kNotImported;

    // The outline is appended only once it is read and found closed, so a failed curve leaves no
    // trace in the result. For the outer boundary an error ends the reading, while for a hole it
    // gives a warning.
    const auto readClosed = [&](const IFCAnyHandle& curve) -> Err {
        CurveLoop outline;
        if (Err err = processIFCCurve(curve, outline, session)) return err;
        if (outline.isOpen()) return kOpenProfile;
        outlines.push_back(std::move(outline));
        return 0;
    };
    if (Err err = readClosed(surface.get("OuterBoundary"))) return err;
    IFCHandleSet holes;
    surface.get("InnerBoundaries", holes);
    for (const IFCAnyHandle& hole : holes)
        if (readClosed(hole)) giveErrorProcessingWarning(hole);
    return 0;
}

Err readSweptCurves(const IFCAnyHandle& surface, ImportSession& session, SweptCurves& swept) {
    IFCImportTrfScope scope(session);
    const IFCAnyHandle position = surface.get("Position");
    if (position.hasValue() && processIFCAxis2Placement(position, scope)) return kNotImported;
    // The order matters: the position must be in force before the direction is read, and the
    // profile is then read with the resulting path as an argument. The path keeps its full length,
    // which callers need as the depth.
    if (processIFCVector(surface.get("ExtrudedDirection"), surface.getReal("Depth"), session.getImportInfoIFC(),
                         swept.path))
        return kNotImported;
    return processIFCProfileDef(surface.get("SweptCurve"), swept.path, session, swept.curves);
}

Err processIFCCurveBoundedPlane(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    if (!target.group) return kNotImported;
    std::vector<CurveLoop> outlines;
    if (Err err = readBoundedPlane(item, session, outlines)) return err;
    Plane plane;
    auto sheet = std::make_unique<Geometry>();
    // The first outline exists, because readBoundedPlane() succeeds only with an outer boundary.
    // Its plane serves for the holes too.
    if (outlines[0].getPlane(plane) || !sheet->addFace(outlines, plane)) return kNotImported;
    target.group->attachSubNode(std::move(sheet));
    return 0;
}

// Draws an extruded profile. Closed ones become solids, and open ones sheets.
Err processIFCSurfaceOfLinearExtrusion(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    if (!target.group) return kNotImported;
    SweptCurves swept;
    if (Err err = readSweptCurves(item, session, swept)) return err;
    const double depth = vecLength(swept.path);
    // The negated comparison also refuses a depth that isn't a number. The division below needs a
    // depth above zero.
    if (swept.curves.empty() || !(depth > kTolerance)) return kNotImported;
    const XYZ direction = swept.path / depth;
    auto surface = std::make_unique<Geometry>();
    // Closed curves are extruded together, as one profile. A single open curve is enough to have
    // them all extruded one by one as sheets.
    if (std::ranges::none_of(swept.curves, &CurveLoop::isOpen)) {
        if (Err err = surface->extrudeCurveLoops(swept.curves, direction, depth)) return err;
    } else {
        for (const CurveLoop& curve : swept.curves)
            if (Err err = surface->extrudeShellFromCurveLoop(curve, direction, depth)) return err;
    }
    target.group->attachSubNode(std::move(surface));
    return 0;
}
