// The export session.
//
// So far it holds the frame in which elements are written and the records that collect their geometry. The export of a
// document is not built yet.
#pragma once

#include <memory>

#include "QuorbinApi.h"
#include "host/base/Arr.h"

class IFCInfo;
class ItfExportInfo;

class QUORBIN_API ExporterIFC {
public:
    explicit ExporterIFC(std::unique_ptr<ItfExportInfo> exportInfo);
    ~ExporterIFC();

    // Takes points of the host to the file.
    ItfExportInfo* getExportInfo() const { return exportInfo_.get(); }

    // What collects the geometry that is being written: the record pushed last, null without one. Records stay their
    // owners'. ExporterIFCCurrInfoSetter pushes one for a while.
    IFCInfo* getCurrIFCInfo() const { return infos_.empty() ? nullptr : infos_.back(); }
    void pushIFCInfo(IFCInfo* info) { infos_.push_back(info); }
    void popIFCInfo() { if (!infos_.empty()) infos_.pop_back(); }

private:
    std::unique_ptr<ItfExportInfo> exportInfo_;
    Arr<IFCInfo*> infos_;
};
