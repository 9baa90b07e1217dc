#include "module/import/geometry/ExtrusionData.h"

#include "host/shapes/Solids.h"
#include "module/import/geometry/LoopOrientation.h"
#include "module/import/session/ImportResult.h"

IFCImportExtrusionData::~IFCImportExtrusionData() = default;
IFCImportManyExtrusionData::~IFCImportManyExtrusionData() = default;

bool IFCExtrusion::areHolesApart() const {
    if (loops.size() < 2) return true;
    Arr<CurveLoop> checked = loops;
    return checkAndFlipCurveLoops(checked, direction) == 0;
}

Err addExtrusionToGeometry(const IFCExtrusion& extrusion, Geometry& geometry) {
    const XYZ path = extrusion.getPath();
    const double length = vecLength(path);
    if (extrusion.areHolesApart()) return geometry.extrudeCurveLoops(extrusion.loops, path, length);

    Geometry solid;
    if (Err err = solid.extrudeCurveLoops({&extrusion.loops[0], 1}, path, length)) return err;
    for (std::size_t i = 1; i < extrusion.loops.size(); ++i) {
        Geometry hole;
        if (Err err = hole.extrudeCurveLoops({&extrusion.loops[i], 1}, path, length)) return err;
        if (Err err = booleanSolidsCopySecondOperand(solid, hole, BooleanType::Difference)) return err;
    }
    geometry.addGeometry(solid);
    return 0;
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
