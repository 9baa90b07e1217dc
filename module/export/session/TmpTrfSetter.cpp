#include "IFCTmpTrfSetter.h"

#include "ExporterIFC.h"
#include "IFCExportBodyParams.h"
#include "module/export/session/ExportSession.h"

IFCTmpTrfSetter::IFCTmpTrfSetter(ExportSession& session, const Trf& trf)
    : session_(&session), pushedTransformId_(session.getIFCExportInfo().pushAbsoluteTransform(trf)) {}

IFCTmpTrfSetter::~IFCTmpTrfSetter() {
    if (session_) session_->getIFCExportInfo().popTransform(pushedTransformId_);
}

Err IFCTmpTrfSetter::initialize(ExportSession& session, const XYZ* origin, const XYZ* xAxis, const XYZ* yAxis) {
    if (session_) return 1;
    Trf frame;
    if (origin) frame.origin = *origin;
    if (xAxis) frame.x = *xAxis;
    if (yAxis) frame.y = *yAxis;
    if (XYZ z = vecCross(frame.x, frame.y); vecUnit(z) == 0) frame.z = z;
    pushedTransformId_ = session.getIFCExportInfo().pushTransform(frame);
    session_ = &session;
    return 0;
}

void IFCTmpTrfSetter::initializeFromBoundingBox(ExportSession& session, std::span<const GNode* const> nodes,
                                                IFCExportBodyParams& parameters, XYZ* location) {
    IFCAnyHandle placement = parameters.getLocalPlacement();
    if (!placement.hasValue()) return;
    initializeFromBoundingBox(session, nodes, placement,
                              {.allowVerticalOffset = parameters.getAllowVerticalOffsetOfBReps(),
                               .reusePlacement = parameters.getReuseLocalPlacement()},
                              location);
    parameters.setLocalPlacement(placement);
}

// --- for external exporters ------------------------------------------------------------------------------------------

void IFCAPITmpTrfSetter::initialize(ExporterIFC& exporterIFC, const Trf& frame) {
    // Repeated calls change nothing.
    (void)IFCTmpTrfSetter::initialize(exporterIFC.getSession(), &frame.origin, &frame.x, &frame.y);
}

ValueReturn<Trf> IFCAPITmpTrfSetter::initializeFromBoundingBox(ExporterIFC& exporterIFC,
                                                               const std::vector<const GNode*>& nodes,
                                                               IFCExportBodyParams& parameters) {
    Trf translation;
    IFCTmpTrfSetter::initializeFromBoundingBox(exporterIFC.getSession(), nodes, parameters, &translation.origin);
    return translation;
}
