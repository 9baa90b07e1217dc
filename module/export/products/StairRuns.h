// What the runs of older stairs and ramps say of themselves. Lengths are in feet, heights count from the foot of the stairs.
#pragma once

#include "IFCValueRecords.h"
#include "host/elements/circulation/Stairs.h"

// Whether what was drawn and what the stairs know of their runs agree. Only then can they be taken apart.
bool areLegacyStairsRunsConsistent(const Stairs_Legacy& stairs);

struct StairPlace {
    int run = 0;
    bool isLanding = false;    // the one after that run
};

// Where the body begins and ends. Fails for risers that nobody has drawn.
Err getHeightsOfStairPart(const Stairs_Legacy& stairs, const StairPlace& place, IFCRange& heights);

struct StepCounts { int risers = 0, treads = 0; };
StepCounts getLegacyStairsRunRiserTreadCounts(const Stairs_Legacy& stairs, int run);    // 0 for ramps
