#include "module/import/shapes/ConnectionGeometry.h"

#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportFrame.h"
#include "host/base/Err.h"
#include "module/import/shapes/curves/Curves.h"
#include "module/import/shapes/curves/Points.h"
#include "module/import/shapes/profiles/Profiles.h"

namespace {

Err readBounds(const IFCAnyHandle& surface, ImportSession& session, std::vector<CurveLoop>& outlines) {
    const IFCAnyHandle plane = surface.get("BasisSurface");
    if (!plane.isType(IFCEntityType::IfcPlane)) return refuse(plane);
    IFCImportTrfScope scope(session);
    if (readAxis2Placement(plane.get("Position"), scope)) return kNotImported;

    const auto readClosed = [&](const IFCAnyHandle& curve) -> Err {
        CurveLoop outline;
        if (Err err = readCurve(curve, outline, session)) return err;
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

// What a curve leaves behind on its way. A closed one begins and ends as an outline of its own.
Err readExtrudedCurve(const IFCAnyHandle& surface, ImportSession& session, std::vector<CurveLoop>& outlines) {
    IFCImportTrfScope scope(session);
    const IFCAnyHandle position = surface.get("Position");
    if (position.hasValue() && readAxis2Placement(position, scope)) return kNotImported;
    XYZ way;
    if (readVector(surface.get("ExtrudedDirection"), surface.getReal("Depth"), session.getFrame(), way)) return kNotImported;
    std::vector<CurveLoop> swept;
    if (Err err = readProfileDef(surface.get("SweptCurve"), way, session, swept)) return err;
    if (swept.size() != 1) return kNotImported;

    CurveLoop start = std::move(swept[0]), end = start;
    end.move(way);
    if (start.isOpen()) {
        const XYZ from = start.first()->getEnd(0), to = start.last()->getEnd(1);
        start.append(std::make_unique<GLine>(to, to + way));
        end.flip();
        for (const GCurve& curve : end) start.append(curve);
        start.append(std::make_unique<GLine>(from + way, from));
        start.setIsOpen(false);
    } else {
        outlines.push_back(std::move(end));
    }
    outlines.push_back(std::move(start));
    return 0;
}

Err readConnectionCurve(const IFCAnyHandle& geometry, ImportSession& session, std::vector<CurveLoop>& outlines) {
    CurveLoop curve(true);
    if (Err err = readBoundedCurve(geometry.get("CurveOnRelatingElement"), curve, session)) return err;
    outlines.push_back(std::move(curve));
    return 0;
}

Err readSurface(const IFCAnyHandle& geometry, ImportSession& session, std::vector<CurveLoop>& outlines) {
    const IFCAnyHandle surface = geometry.get("SurfaceOnRelatingElement");
    if (surface.isType(IFCEntityType::IfcCurveBoundedPlane)) return readBounds(surface, session, outlines);
    if (surface.isType(IFCEntityType::IfcSurfaceOfLinearExtrusion)) return readExtrudedCurve(surface, session, outlines);
    return refuse(surface);
}

}  // namespace

Err readConnectionGeometry(const IFCAnyHandle& geometry, ImportSession& session, std::vector<CurveLoop>& outlines) {
    if (geometry.isType(IFCEntityType::IfcConnectionPointGeometry)) return 0;
    if (geometry.isType(IFCEntityType::IfcConnectionCurveGeometry)) return readConnectionCurve(geometry, session, outlines);
    if (geometry.isType(IFCEntityType::IfcConnectionSurfaceGeometry)) return readSurface(geometry, session, outlines);
    return refuse(geometry);
}
