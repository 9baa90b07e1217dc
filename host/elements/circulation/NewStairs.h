// Makes the most common stairs and ramps: straight runs in one line, with landings between them.
//
//   const StairsLayout layout{.start = {0, 0, 0}, .direction = {1, 0, 0}, .width = 4, .riserHeight = 0.6, .treadDepth = 1,
//                             .treadThickness = 0.2, .risersOfRuns = {8, 8}, .landingLength = 4};
//   Stairs_Legacy* stairs = makeNewStairs(document, type, layout, level);
//
// Flights, landings and stringers are separate solids. FaceHist::kind distinguishes the faces of stringers.
#pragma once

#include "host/elements/circulation/Stairs.h"

struct StairsLayout {
    // The middle of the first riser's lower edge, and the horizontal direction in which the stairs rise.
    XYZ start, direction;
    double width = 0, riserHeight = 0, treadDepth = 0, treadThickness = 0;
    std::vector<int> risersOfRuns;    // how many each run has, including the one up to the landing or the next floor
    double landingLength = 0;         // used if there are several runs
    int numStoreys = 1;               // how many storeys the stairs serve; `risersOfRuns` leads up one of them
};

// Returns null if stairs can't be made from the layout.
Stairs_Legacy* makeNewStairs(ADocument& document, const StairsAttributes& type, const StairsLayout& layout,
                             ElementId level);
// For a ramp, `risersOfRuns` contains the length of each run as a multiple of `treadDepth`. Slope and thickness come
// from the type.
Stairs_Legacy* makeNewRamp(ADocument& document, const RampSym& type, const StairsLayout& layout, ElementId level);
