#include "module/common/ExportScopes.h"

#include "host/base/Diagnostics.h"

IFCTmpTrfSetter::~IFCTmpTrfSetter() {
    if (exporterIFC_) exporterIFC_->getExportInfo()->popTransform();
}

Err IFCTmpTrfSetter::initialize(ExporterIFC* exporterIFC, const XYZ* origin, const XYZ* xAxis, const XYZ* yAxis) {
    if (exporterIFC_) return 1;
    Trf frame;
    if (origin) frame.origin = *origin;
    if (xAxis) frame.x = *xAxis;
    if (yAxis) frame.y = *yAxis;
    exporterIFC->getExportInfo()->pushTransform(frame);
    exporterIFC_ = exporterIFC;
    return 0;
}

ExporterIFCCurrInfoSetter::ExporterIFCCurrInfoSetter(ExporterIFC* exporterIFC, IFCInfo* info)
    : exporterIFC_(exporterIFC), info_(info) {
    exporterIFC_->pushIFCInfo(info_);
}

ExporterIFCCurrInfoSetter::~ExporterIFCCurrInfoSetter() {
    if (exporterIFC_->getCurrIFCInfo() == info_) exporterIFC_->popIFCInfo();
    else dbgWarn("Unmatched push/pop in ExporterIFCCurrInfoSetter");
}
