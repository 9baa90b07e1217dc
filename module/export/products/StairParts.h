// Splits legacy stairs and ramps into the parts that files have: runs, the landings between them, and stringers.
//
//   StairParts parts;
//   if (splitStairs(session, stairs, parts)) return writeWhole(stairs);
//
// The faces of a solid say which kind of part it belongs to (FaceHist::kind); its height and position show which one.
#pragma once

#include "module/export/geometry/ElementShape.h"
#include "module/export/products/StairPlans.h"
#include "module/export/products/StairRuns.h"

class ExportSession;

struct StairPart {
    StairPartIndex index;
    IFCRange heights;    // above the foot of the stairs, in feet
    StairPlan plan;
    ElementShape shape;    // may be empty, if its solids belong to another part
};

struct StairParts {
    std::vector<StairPart> landings, runs;    // there is one landing between two runs
    std::vector<ElementShape> stringers;
};
// Finds the landings, runs and stringers of stairs, and their solids. Fails, and leaves `parts` unchanged, if that
// isn't possible, for example because the graphics have meshes.
Err splitStairs(const ExportSession& session, const Stairs_Legacy& stairs, StairParts& parts);
