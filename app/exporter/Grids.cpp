#include "app/exporter/Grids.h"

#include "ExporterIFCUtils.h"
#include "IFCAPIGeometryInfo.h"
#include "IFCAggregate.h"
#include "IFCLabel.h"
#include "IFCProductWrapper.h"
#include "host/elements/sketch/Grid.h"

std::vector<IFCAnyHandle> createPlanCurves(ExporterIFC& session, const GCurve& curve, const Plane& ground) {
    const auto curves = IFCAPIGeometryInfo::createCurveGeometryInfo(&session, &ground, {0, 0, 1}, true);
    ExporterIFCUtils::traverseGRep(session, curves.get(), curve, {}, true);
    return curves->getCurves();
}

namespace {

// Arcs are never parallel: they lie around the lines.
bool isParallel(const GCurve& a, const GCurve& b) {
    if (a.curveType() != CurveType::Line || b.curveType() != CurveType::Line) return a.curveType() == b.curveType();
    const XYZ along = vecNormalized(a.getEnd(1) - a.getEnd(0)), other = vecNormalized(b.getEnd(1) - b.getEnd(0));
    return vecLength(vecCross(along, other)) < 1e-3;
}

IFCAnyHandle createAxis(IFCFileOwner& file, const Grid& line, const IFCAnyHandle& curve) {
    const IFCAnyHandle axis = file.createInstance("IfcGridAxis");
    axis.set("AxisTag", IFCLabel(line.getName()));
    axis.set("AxisCurve", curve);
    axis.set("SameSense", true);
    return axis;
}

}  // namespace

void writeGrids(const ADocument& document, ExporterIFC& session) {
    IFCFileOwner& file = session.getFileOwner();
    std::vector<IFCAnyHandle> axes[2];
    std::set<IFCAnyHandle> drawn;
    const std::vector<Grid*> lines = document.getElements<Grid>();
    for (const Grid* line : lines) {
        const std::vector<IFCAnyHandle> curves = createPlanCurves(session, line->getCurve(), Plane({0, 0, 1}, XYZ()));
        if (curves.size() != 1) continue;
        drawn.insert(curves[0]);
        axes[!isParallel(lines.front()->getCurve(), line->getCurve())].push_back(createAxis(file, *line, curves[0]));
    }
    if (drawn.empty()) return;
    const bool isGrid = !axes[0].empty() && !axes[1].empty();
    const IFCAnyHandle shape = file.createShapeRepresentation(session.get2DContextHandle(), isGrid ? "FootPrint" : "Annotation", "GeometricCurveSet",
                                                              {file.createGeometricCurveSet(drawn)});
    const IFCAnyHandle product = file.createInstance(isGrid ? "IfcGrid" : "IfcAnnotation");
    product.set("GlobalId", ExporterIFC::getIFCGUIDAsLabel(&document, lines.front()));
    product.set("OwnerHistory", session.getOwnerHistoryHndForAPI());
    product.set("ObjectPlacement", file.createLocalPlacement({}, file.createAxis2Placement3D()));
    product.set("Representation", file.createProductDefinitionShape({}, {}, {shape}));
    if (isGrid) {
        product.set("UAxes", axes[0]);
        product.set("VAxes", axes[1]);
    } else {
        for (IFCAnyHandle& axis : axes[axes[0].empty()]) axis.Delete();
    }
    IFCAPIProductWrapper::create(&session, true)->addAnnotationForAPI(product, nullptr, true);
}
