// Creates the plans of runs and landings of legacy stairs and ramps.
//
//   const StairPlan plan = drawStairPlan(stairs, {.run = 0, .isLanding = true});
//   IFCAnyHandle footPrint, walkingLine;
//   createStairFlightPlanRepresentations(session, stairs, plan, footPrint, walkingLine);
#pragma once

#include "host/elements/circulation/Stairs.h"
#include "module/export/session/ExportSession.h"

struct StairPartIndex {
    int run = 0;
    bool isLanding = false;    // the part is the landing after that run
};

struct StairPlan {
    CurveLoop outline;        // counter-clockwise; empty if it isn't closed
    CurveLoop walkingLine;    // open; empty if there is none
};
StairPlan drawStairPlan(const Stairs_Legacy& stairs, const StairPartIndex& index);

// Writes the representations "FootPrint" and "Axis", unless they would be empty. A transaction is needed.
void createStairFlightPlanRepresentations(ExportSession& session, const Stairs_Legacy& stairs, const StairPlan& plan,
                                          IFCAnyHandle& footPrint, IFCAnyHandle& walkingLine);
