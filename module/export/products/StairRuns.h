// What the runs of older stairs and ramps say of themselves. Lengths are in feet, heights count from the
// foot of the stairs.
#pragma once

#include "IFCValueRecords.h"
#include "host/elements/circulation/Stairs.h"

// Whether what was drawn and what the stairs know of their runs agree. Only then can they be taken apart.
bool areLegacyStairsRunsConsistent(const Stairs_Legacy& stairs);

// Where the bodies of a run, and of the landing after it, begin and end. Fail for risers that nobody has drawn.
Err getLegacyStairsRunHeights(const Stairs_Legacy& stairs, int run, IFCRange& heights);
Err getLegacyStairsLandingHeights(const Stairs_Legacy& stairs, int run, IFCRange& heights);

struct StepCounts {
    int risers = 0, treads = 0;
};
StepCounts getLegacyStairsRunRiserTreadCounts(const Stairs_Legacy& stairs, int run);    // 0 for ramps
