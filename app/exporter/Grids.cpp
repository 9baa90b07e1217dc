#include "app/exporter/Grids.h"

#include "ExporterIFCUtils.h"
#include "IFCAPIGeometryInfo.h"
#include "IFCAggregate.h"
#include "IFCKeptParameters.h"
#include "IFCLabel.h"
#include "IFCProductWrapper.h"
#include "app/exporter/ElementNames.h"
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
    const AString tag = getText(line, IFCKept::NameOverride);
    axis.set("AxisTag", IFCLabel(tag.empty() ? line.getName() : tag));
    axis.set("AxisCurve", curve);
    axis.set("SameSense", true);
    return axis;
}

void writeGrid(const std::vector<const Grid*>& lines, ExporterIFC& session) {
    IFCFileOwner& file = session.getFileOwner();
    std::vector<IFCAnyHandle> axes[2];
    std::set<IFCAnyHandle> drawn;
    const XYZ foot(0, 0, lines.front()->getCurve().getEnd(0).z);
    for (const Grid* line : lines) {
        const std::vector<IFCAnyHandle> curves = createPlanCurves(session, line->getCurve(), Plane({0, 0, 1}, foot));
        if (curves.size() != 1) continue;
        drawn.insert(curves[0]);
        axes[!isParallel(lines.front()->getCurve(), line->getCurve())].push_back(createAxis(file, *line, curves[0]));
    }
    if (drawn.empty()) return;
    const bool isGrid = !axes[0].empty() && !axes[1].empty();
    const IFCAnyHandle shape = file.createShapeRepresentation(session.get2DContextHandle(), isGrid ? "FootPrint" : "Annotation", "GeometricCurveSet",
                                                              {file.createGeometricCurveSet(drawn)});
    const IFCAnyHandle product = file.createInstance(isGrid ? "IfcGrid" : "IfcAnnotation");
    product.set("GlobalId", ExporterIFC::getIFCGUIDAsLabel(lines.front()->getDocument(), lines.front()));
    product.set("OwnerHistory", session.getOwnerHistoryHndForAPI());
    constexpr std::pair<const char*, const char*> kTexts[] = {
        {"Name", IFCKept::Grid}, {"Description", IFCKept::Description}, {"ObjectType", IFCKept::ObjectType}};
    for (const auto& [attribute, parameter] : kTexts)
        if (const AString text = getText(*lines.front(), parameter); !text.empty()) product.set(attribute, text);
    product.set("ObjectPlacement", file.createLocalPlacement(session.getBuilding().get("ObjectPlacement"), file.createAxis2Placement3D(foot * session.getLinearScale())));
    product.set("Representation", file.createProductDefinitionShape({}, {}, {shape}));
    if (isGrid) {
        product.set("UAxes", axes[0]);
        product.set("VAxes", axes[1]);
    } else {
        for (IFCAnyHandle& axis : axes[axes[0].empty()]) axis.Delete();
    }
    IFCAPIProductWrapper::create(&session, true)->addAnnotationForAPI(product, nullptr, true);
}

}  // namespace

void writeGrids(const ADocument& document, ExporterIFC& session) {
    std::map<AString, std::vector<const Grid*>> grids;
    std::vector<const Grid*> own;
    for (const Grid* line : document.getElements<Grid>()) {
        const auto id = line->getParameterValue(IFC_GUID);
        (id && id->isString() ? grids[id->asString()] : own).push_back(line);
    }
    // A line that was added here belongs to the grid that there was.
    std::vector<const Grid*>& first = grids.empty() ? grids[AString()] : grids.begin()->second;
    first.insert(first.end(), own.begin(), own.end());
    std::erase_if(grids, [](const auto& grid) { return grid.second.empty(); });
    for (const auto& [id, lines] : grids) writeGrid(lines, session);
}
