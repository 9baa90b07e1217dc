// Data of the runs and landings of legacy stairs and ramps. Lengths are in feet, and heights are measured from the foot
// of the stairs.
#pragma once

#include "IFCValueRecords.h"
#include "host/elements/circulation/Stairs.h"

// Returns true if the sketch agrees with the data of the runs. Otherwise, the stairs can't be split into parts.
bool areLegacyStairsRunsConsistent(const Stairs_Legacy& stairs);

// Compute the lower and upper ends of a run, and of the landing after it. Fail if the run has no risers, or if the
// first or last one isn't in the sketch.
Err getLegacyStairsRunHeights(const Stairs_Legacy& stairs, int run, IFCRange& heights);
Err getLegacyStairsLandingHeights(const Stairs_Legacy& stairs, int run, IFCRange& heights);

struct StepCounts {
    int risers = 0, treads = 0;
};
StepCounts getLegacyStairsRunRiserTreadCounts(const Stairs_Legacy& stairs, int run);    // 0 for ramps
