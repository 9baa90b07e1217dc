// Makes stairs and ramps as users lay them out most often: straight runs in one line, with a landing between two.
//
//   const StairsLayout layout{.start = {0, 0, 0}, .direction = {1, 0, 0}, .width = 4, .riserHeight = 0.6, .treadDepth = 1,
//                             .treadThickness = 0.2, .risersOfRuns = {8, 8}, .landingLength = 4};
//   Stairs_Legacy* stairs = makeNewStairs(document, type, layout, level);
//
// Flights, landings and stringers are solids of their own, and their faces say what they are (FaceHist::kind).
#pragma once

#include "host/elements/circulation/Stairs.h"

struct StairsLayout {
    XYZ start, direction;    // the middle of the first riser, and the way up; level
    double width = 0, riserHeight = 0, treadDepth = 0, treadThickness = 0;
    std::vector<int> risersOfRuns;    // a run each; the last riser of a run leads onto its landing, or the next floor
    double landingLength = 0;         // counts for two runs and more
    int storeys = 1;                  // as high as the stairs, which serve all of them
};

// Null for sizes that make none.
Stairs_Legacy* makeNewStairs(ADocument& document, const StairsAttributes& type, const StairsLayout& layout,
                             ElementId level);
// A run is as long as that many treads. How steep and thick it is says the type, not the layout.
Stairs_Legacy* makeNewRamp(ADocument& document, const RampSym& type, const StairsLayout& layout, ElementId level);
