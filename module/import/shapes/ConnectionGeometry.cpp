#include "module/import/shapes/ConnectionGeometry.h"

#include "host/base/Err.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/shapes/Surfaces.h"
#include "module/import/shapes/curves/Curves.h"

namespace {

// Appends the outline of an extruded curve. A closed curve gives two outlines, one at each end.
Err readExtrudedCurve(const IFCAnyHandle& surface, ImportSession& session, std::vector<CurveLoop>& outlines) {
    SweptCurves swept;
    if (Err err = readSweptCurves(surface, session, swept)) return err;
    if (swept.curves.size() != 1) return kNotImported;

    const XYZ path = swept.path;
    CurveLoop start = std::move(swept.curves[0]), end = start;
    end.move(path);
    if (start.isOpen()) {
        const XYZ from = start.first()->getEnd(0), to = start.last()->getEnd(1);
        start.append(std::make_unique<GLine>(to, to + path));
        end.flip();
        for (const GCurve& curve : end) start.append(curve);
        start.append(std::make_unique<GLine>(from + path, from));
        start.setIsOpen(false);
    } else {
        outlines.push_back(std::move(end));
    }
    outlines.push_back(std::move(start));
    return 0;
}

Err processIFCConnectionCurveGeometry(const IFCAnyHandle& geometry, ImportSession& session,
                                      std::vector<CurveLoop>& outlines) {
    CurveLoop curve(true);
    if (Err err = processIFCBoundedCurve(geometry.get("CurveOnRelatingElement"), curve, session)) return err;
    outlines.push_back(std::move(curve));
    return 0;
}

Err processIFCConnectionSurfaceGeometry(const IFCAnyHandle& geometry, ImportSession& session,
                                        std::vector<CurveLoop>& outlines) {
    const IFCAnyHandle surface = geometry.get("SurfaceOnRelatingElement");
    if (surface.isType(IFCEntityType::IfcCurveBoundedPlane)) return readBoundedPlane(surface, session, outlines);
    if (surface.isType(IFCEntityType::IfcSurfaceOfLinearExtrusion))
        return readExtrudedCurve(surface, session, outlines);
    return refuse(surface);
}

}    // namespace

Err processIFCConnectionGeometry(const IFCAnyHandle& geometry, ImportSession& session,
                                 std::vector<CurveLoop>& outlines) {
    if (geometry.isType(IFCEntityType::IfcConnectionPointGeometry)) return 0;
    if (geometry.isType(IFCEntityType::IfcConnectionCurveGeometry))
        return processIFCConnectionCurveGeometry(geometry, session, outlines);
    if (geometry.isType(IFCEntityType::IfcConnectionSurfaceGeometry))
        return processIFCConnectionSurfaceGeometry(geometry, session, outlines);
    return refuse(geometry);
}
