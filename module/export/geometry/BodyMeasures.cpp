// Members of IFCExportBodyParams and IFCExtrusionData.
#include "IFCExportBodyParams.h"
#include "host/base/Diagnostics.h"
#include "host/base/Exceptions.h"
#include "module/toolkit/PublicCall.h"

IFCExportBodyParams::~IFCExportBodyParams() {
    if (!openings_.empty()) dbgWarn("This extrusion had openings that were not dealt with.");
}

void IFCExportBodyParams::setDirectionsToTry(int directions, const XYZ* custom) {
    directionsToTry_ = directions;
    if (directions & IFCDirectionsToTry::Custom && custom) customDirection_ = *custom;
}

std::vector<int> IFCExportBodyParams::getDirectionsToTry() const {
    using namespace IFCDirectionsToTry;
    constexpr struct {
        int direction, number;
    } kOrder[] = {{Custom, 3}, {Z, 2}, {X, 0}, {Y, 1}};
    std::vector<int> numbers;
    for (const auto& [direction, number] : kOrder)
        if (directionsToTry_ & direction) numbers.push_back(number);
    return numbers;
}

void IFCExportBodyParams::transferOpeningInfo(const std::vector<IFCExtrusionData>* openings) {
    requireArgument(openings, "pOpenings");
    if (openings->size() > 1) openings_.insert(openings_.end(), openings->begin() + 1, openings->end());
}

void IFCExportBodyParams::copyOutputParamsForPropertyCreation(const IFCExportBodyParams& from) {
    extrusionDirection_ = from.extrusionDirection_;
    hasExtrusionDirection_ = from.hasExtrusionDirection_;
    scaledSlope_ = from.scaledSlope_;
#define X(Name, least) scaled##Name##_ = from.scaled##Name##_;
    IFC_BODY_MEASURES(X)
#undef X
}

// --- one extrusion ---------------------------------------------------------------------------------------------------

std::vector<CurveLoop*> IFCExtrusionData::getDataLoops() {
    std::vector<CurveLoop*> loops;
    for (CurveLoop& loop : loops_) loops.push_back(&loop);
    return loops;
}

void IFCExtrusionData::addLoop(const CurveLoop* loop) {
    requireArgument(loop, "pLoop");
    loops_.push_back(*loop);
}

void IFCExtrusionData::removeLoopAt(int index) {
    if (index < 0 || index >= static_cast<int>(loops_.size()))
        throw ArgumentException(FunctionId::here(), "index", "There is no loop with that index.");
    loops_.erase(loops_.begin() + index);
}
