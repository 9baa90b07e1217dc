// How the runs and landings of older stairs and ramps look from above.
//
//   const StairPlan plan = drawStairPlan(stairs, {.run = 0, .isLanding = true});
//   IFCAnyHandle footPrint, walkingLine;
//   createStairFlightPlanRepresentations(session, stairs, plan, footPrint, walkingLine);
#pragma once

#include "host/elements/circulation/Stairs.h"
#include "module/export/session/ExportSession.h"

struct StairPlace {
    int run = 0;
    bool isLanding = false;    // the one after that run
};

struct StairPlan {
    CurveLoop outline;        // counter-clockwise; empty when the drawing doesn't close
    CurveLoop walkingLine;    // an open line; empty when there is none
};
StairPlan drawStairPlan(const Stairs_Legacy& stairs, const StairPlace& place);

// The representations "FootPrint" and "Axis", each only when there is something to show. A transaction is needed.
void createStairFlightPlanRepresentations(ExportSession& session, const Stairs_Legacy& stairs, const StairPlan& plan,
                                          IFCAnyHandle& footPrint, IFCAnyHandle& walkingLine);
