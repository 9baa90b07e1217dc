#include "module/export/products/StairRuns.h"

#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInParameters.h"
#include "module/common/CurveLoopShapes.h"

bool areLegacyStairsRunsConsistent(const Stairs_Legacy& stairs) {
    return !stairs.get().runs.empty() &&
           stairs.countTotalNumberOfRisersInRuns() == countLegacyStairsRiserCurves(stairs);
}

// Returns true for a solid ramp, which reaches down to the floor everywhere.
static bool isRampShapeSolid(const Stairs_Legacy& stairs) {
    const auto* const type = stairs.getDocument()->getElementAs<RampSym>(stairs.getTypeId());
    return type && type->getParameterValue(RAMP_ATTR_SHAPE) == ParameterValue(static_cast<int>(RampSym::Solid));
}

static double getStairsOrRampThickness(const Stairs_Legacy& stairs) {
    const auto* const rampType = stairs.getDocument()->getElementAs<RampSym>(stairs.getTypeId());
    if (!rampType) return stairs.get().treadThickness;
    return isRampShapeSolid(stairs) ? 0 : rampType->getParameterValue(RAMP_ATTR_THICKNESS)->asDouble();
}

static Err getHeightAtRiser(const Stairs_Legacy& stairs, ElementId riser, double& height) {
    const StairsCurveData* const data = asStairsCurveData(stairs.getDocument()->getElement(riser));
    if (!data) return 1;
    height = stairs.getHeightAtRiser(data->riserNumber);
    return 0;
}

// Computes the height of the underside at the start of the run, and that of the last riser.
static Err getFootAndTop(const Stairs_Legacy& stairs, int run, double& foot, double& top) {
    const std::vector<ElementId>& risers = stairs.get().runs[run].riserIds;
    if (risers.empty() || getHeightAtRiser(stairs, risers.front(), foot) ||
        getHeightAtRiser(stairs, risers.back(), top))
        return 1;
    if (isRampShapeSolid(stairs)) foot = 0;
    // The height of a riser is that of its upper edge.
    else foot -= std::max(stairs.isRamp() ? 0 : stairs.get().riserHeight, getStairsOrRampThickness(stairs));
    return 0;
}

Err getLegacyStairsRunHeights(const Stairs_Legacy& stairs, int run, IFCRange& heights) {
    double foot = 0, top = 0;
    if (Err err = getFootAndTop(stairs, run, foot, top)) return err;
    // If a ramp rises less than its thickness, the range still has to include its middle.
    heights = {foot, std::max(top - getStairsOrRampThickness(stairs), (foot + top) / 2)};
    return 0;
}

Err getLegacyStairsLandingHeights(const Stairs_Legacy& stairs, int run, IFCRange& heights) {
    double foot = 0, top = 0;
    if (Err err = getFootAndTop(stairs, run, foot, top)) return err;
    heights = {isRampShapeSolid(stairs) ? foot : top - getStairsOrRampThickness(stairs), top};
    return 0;
}

StepCounts getLegacyStairsRunRiserTreadCounts(const Stairs_Legacy& stairs, int run) {
    const StairsAttributes* const type = stairs.getConstStairsAttributes();
    if (!type) return {};
    const auto& [risersPresent, startWithTread, endWithTread, stringerPosition, nosingLength] = type->get();
    StepCounts steps{.treads = static_cast<int>(stairs.get().runs[run].riserIds.size()) - 1};
    if (!risersPresent) return steps;
    steps.risers = steps.treads + 1;
    if (startWithTread && run == 0) --steps.risers;
    if (endWithTread && run + 1 == std::ssize(stairs.get().runs)) --steps.risers;
    return steps;
}
