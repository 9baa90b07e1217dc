// Collects geometry for external exporters, without creating a product.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCAPIGeometryInfo.h"
#include "IFCTmpTrfSetter.h"
#include "host/document/display/GVisitor.h"
#include "module/export/geometry/IFCInfo.h"
#include "module/export/session/ExportSession.h"
#include "module/toolkit/PublicCall.h"

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::make(const Request& request) {
    return OwnerReturn<IFCAPIGeometryInfo>(new IFCAPIGeometryInfo(request));
}

// --- requests --------------------------------------------------------------------------------------------------------

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createCurveGeometryInfo(const ExporterIFC* exporterIFC,
                                                                            const Plane* plane,
                                                                            const XYZ& projectionDirection,
                                                                            bool planViewOnly) {
    requireArgument(exporterIFC, "ExporterIFC");
    requireArgument(plane, "plane");
    return make({.type = CollectDataType::Curves,
                 .plane = *plane,
                 .direction = projectionDirection,
                 .planViewOnly = planViewOnly});
}

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createSurfaceGeometryInfo(double tolerance) {
    return make({.type = CollectDataType::Surfaces, .tolerance = tolerance});
}

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createFaceGeometryInfo(double tolerance, bool coarse) {
    return make({.type = CollectDataType::Faces, .tolerance = tolerance, .isCoarse = coarse});
}

OwnerReturn<IFCAPIGeometryInfo> IFCAPIGeometryInfo::createFaceGeometryInfo(const ExporterIFC* exporterIFC,
                                                                           const Plane* plane,
                                                                           const XYZ& projectionDirection,
                                                                           double tolerance, bool withCurves) {
    requireArgument(exporterIFC, "ExporterIFC");
    requireArgument(plane, "Plane");
    return make({.type = withCurves ? CollectDataType::FacesAndCurves : CollectDataType::ProjectedFaces,
                 .tolerance = tolerance,
                 .plane = *plane,
                 .direction = projectionDirection});
}

// --- collecting ------------------------------------------------------------------------------------------------------

// Returns a record that collects geometry in the containers to which `geometryInfo` refers.
static IFCInfo makeCollector(IFCAPIGeometryInfo& geometryInfo, ExportSession& session) {
    using enum IFCAPIGeometryInfo::CollectDataType;
    const auto type = geometryInfo.getCollectDataType();
    const double tolerance = geometryInfo.getEps();
    if (type == Surfaces) return {*geometryInfo.getSurfacesByRef(), session, tolerance};
    if (type == Faces) return {*geometryInfo.getFacesByRef(), session, tolerance};
    const Plane& plane = *geometryInfo.getUnscaledPlane();
    const XYZ& direction = geometryInfo.getProjDir();
    const IFCCurveChoice choice =
        geometryInfo.getPlanViewOnly() ? IFCCurveChoice::ParallelToPlane : IFCCurveChoice::All;
    if (type == Curves) return {*geometryInfo.getCurvesByRef(), session, plane, direction, choice};
    auto* const curves = type == FacesAndCurves ? geometryInfo.getRepsByRef() : nullptr;
    return {*geometryInfo.getFacesByRef(), curves, session, plane, direction, tolerance};
}

void ExporterIFCUtils::traverseGRep(ExporterIFC& exporterIFC, IFCAPIGeometryInfo* geometryInfo, const GNode& node,
                                    const XYZ& offset, bool includeExcludedRoot) {
    requireArgument(geometryInfo, "geometryInfo");
    IFCInfo collector = makeCollector(*geometryInfo, exporterIFC.getSession());
    const std::unique_ptr<GVisitor> visitor =
        exporterIFC.createGNodeExporter(nullptr, offset, geometryInfo->getIsCoarse());
    if (!includeExcludedRoot || !visitor->isExcluded(node)) return visitor->visit(node);
    // Only the root is made visible: excluded nodes inside it are still skipped.
    const std::unique_ptr<GNode> visibleCopy = node.copyNode();
    visibleCopy->setDisplayCode(0);
    visitor->visit(*visibleCopy);
}

void ExporterIFCUtils::traverseGRep(ExporterIFC& exporterIFC, IFCAPIGeometryInfo* geometryInfo, const GNode& node,
                                    const XYZ& offset, bool includeExcludedRoot, const Trf& trf) {
    requireArgument(geometryInfo, "geometryInfo");
    ExportSession& session = exporterIFC.getSession();
    const IFCTmpTrfSetter frame(session, Trf::concatTrf(session.getIFCExportInfo().getTransform(), trf));
    traverseGRep(exporterIFC, geometryInfo, node, offset, includeExcludedRoot);
}
