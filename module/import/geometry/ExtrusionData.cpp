#include "module/import/geometry/ExtrusionData.h"

#include "module/import/geometry/LoopOrientation.h"
#include "module/import/session/ImportResult.h"

IFCImportExtrusionData::~IFCImportExtrusionData() = default;
IFCImportManyExtrusionData::~IFCImportManyExtrusionData() = default;

Err addExtrusionToGeometry(const IFCExtrusion& extrusion, Geometry& geometry) {
    const XYZ path = extrusion.getPath();
    return geometry.extrudeCurveLoops(extrusion.loops, path, vecLength(path));
}

Err IFCImportExtrusionData::addExtrusion(const IFCExtrusion& extrusion) {
    if (!(extrusion.depth >= kMinDepth) || (extrusion.isOblique() && !rules_.obliqueAllowed)) return kRecordRefused;
    IFCExtrusion added = extrusion;
    normalizeFullCircleLoops(added.loops);
    const CheckAndFlipCurveLoopsOptions options{.closedOnly = !rules_.openProfileAccepted, .holesInside = false};
    if (checkAndFlipCurveLoops(added.loops, added.direction, options)) return kRecordRefused;
    extrusions_.push_back(std::move(added));
    return 0;
}

int IFCImportManyExtrusionData::getInstNum() const {
    for (const IFCImportExtrusionData& record : records_)
        if (record.getInstNum() != -1) return record.getInstNum();
    return -1;
}

Err IFCImportManyExtrusionData::setMatId(const ElementId& id) { return records_.empty() ? 0 : records_.back().setMatId(id); }

IFCImportExtrusionData& IFCImportManyExtrusionData::addExtrusionData() {
    IFCImportExtrusionData& added = records_.emplace_back(rules_);
    added.setTolerance(getTolerance());
    return added;
}
