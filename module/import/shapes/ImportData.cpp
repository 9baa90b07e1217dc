#include "module/import/shapes/ImportData.h"

#include "module/import/shapes/solids/GenSweepData.h"

IFCImportData::~IFCImportData() = default;
IFCImportCurveData::~IFCImportCurveData() = default;
IFCImportInstanceData::~IFCImportInstanceData() = default;
IFCImportSiteData::~IFCImportSiteData() = default;
IFCImportSiteDataArr::~IFCImportSiteDataArr() = default;
IFCImportGenSweepData::~IFCImportGenSweepData() = default;

const GCurve* IFCImportCurveData::getSingleCurve() const { return loop_ && loop_->numCurves() == 1 ? loop_->first() : nullptr; }

void IFCImportSiteData::addPointToList(std::size_t list, const XYZ& point) {
    if (list > pointLists_.size()) return;
    if (list == pointLists_.size()) pointLists_.emplace_back();
    pointLists_[list].push_back(point);
}

// --- the record behind a record --------------------------------------------------------------------------------------

namespace {
template <class Record>
Record* behind(IFCImportData* record, Record* (IFCImportGenSweepData::*as)()) {
    IFCImportGenSweepData* sweep = record ? record->asIFCImportGenSweepData() : nullptr;
    return sweep ? (sweep->*as)() : nullptr;
}
}  // namespace

IFCImportExtrusionData* asExtrusionData(IFCImportData* record) { return behind(record, &IFCImportGenSweepData::asIFCImportExtrusionData); }
IFCImportManyExtrusionData* asManyExtrusionData(IFCImportData* record) { return behind(record, &IFCImportGenSweepData::asIFCImportManyExtrusionData); }
