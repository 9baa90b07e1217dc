// Geometry for external exporters, without a product around it.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCAPIGeometryInfo.h"
#include "host/document/display/GVisitor.h"
#include "module/common/LocalPlacements.h"
#include "module/export/geometry/IFCInfo.h"
#include "module/export/session/ExportSession.h"
#include "module/toolkit/PublicCall.h"

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::make(const Request& request) {
    return OwnerReturn<IFCAPIGeometryInfo>(new IFCAPIGeometryInfo(request));
}

// --- what is wanted --------------------------------------------------------------------------------------------------

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createCurveGeometryInfo(const ExporterIFC* exporterIFC, const Plane* plane,
                                                                            const XYZ& projectionDirection, bool planViewOnly) {
    requireArgument(exporterIFC, "ExporterIFC");
    requireArgument(plane, "plane");
    return make({.kind = Kind::Curves, .plane = *plane, .direction = projectionDirection, .planViewOnly = planViewOnly});
}

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createSurfaceGeometryInfo(double tolerance) {
    return make({.kind = Kind::Surfaces, .tolerance = tolerance});
}

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createFaceGeometryInfo(double tolerance, bool coarse) {
    return make({.kind = Kind::Faces, .tolerance = tolerance, .isCoarse = coarse});
}

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createFaceGeometryInfo(const ExporterIFC* exporterIFC, const Plane* plane,
                                                                           const XYZ& projectionDirection, double tolerance,
                                                                           bool withRepresentationItems) {
    requireArgument(exporterIFC, "ExporterIFC");
    requireArgument(plane, "Plane");
    return make({.kind = withRepresentationItems ? Kind::FacesAndCurves : Kind::ProjectedFaces, .tolerance = tolerance,
                      .plane = *plane, .direction = projectionDirection});
}

// --- collecting ------------------------------------------------------------------------------------------------------

IFCInfo IFCAPIGeometryInfo::makeCollector(const ExportSession& session) {
    const Request& r = request_;
    switch (r.kind) {
    case Kind::Curves:
        return {curves_, session, r.plane, r.direction, r.planViewOnly ? IFCCurveChoice::InPlane : IFCCurveChoice::All};
    case Kind::Surfaces:       return {surfaces_, r.tolerance};
    case Kind::Faces:          return {faces_, r.tolerance};
    case Kind::FacesAndCurves: return {faces_, &representations_, session, r.plane, r.direction, r.tolerance};
    case Kind::ProjectedFaces: break;
    }
    return {faces_, nullptr, session, r.plane, r.direction, r.tolerance};
}

void ExporterIFCUtils::traverseGRep(ExporterIFC& exporterIFC, IFCAPIGeometryInfo* geometryInfo, const GNode& node,
                                    const XYZ& offset, bool includeExcludedRoot) {
    requireArgument(geometryInfo, "geometryInfo");
    IFCInfo collector = geometryInfo->makeCollector(exporterIFC.getSession());
    const ExporterIFCCurrInfoSetter scope(exporterIFC.getSession(), &collector);
    const std::unique_ptr<GVisitor> visitor = exporterIFC.createGNodeExporter(nullptr, offset, geometryInfo->getIsCoarse());
    if (!includeExcludedRoot || !visitor->isExcluded(node)) return visitor->visit(node);
    // Nodes in it that only help to sketch stay out.
    const std::unique_ptr<GNode> shown = node.copyNode();
    shown->setDisplayCode(0);
    visitor->visit(*shown);
}

void ExporterIFCUtils::traverseGRep(ExporterIFC& exporterIFC, IFCAPIGeometryInfo* geometryInfo, const GNode& node,
                                    const XYZ& offset, bool includeExcludedRoot, const Trf& trf) {
    requireArgument(geometryInfo, "geometryInfo");
    const PushedTransform frame(exporterIFC.getSession().getIFCExportInfo(), trf);
    traverseGRep(exporterIFC, geometryInfo, node, offset, includeExcludedRoot);
}
