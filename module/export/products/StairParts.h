// Older stairs and ramps, taken apart into what a file knows of them: runs, the landings between them, and stringers.
//
//   StairParts parts;
//   if (takeApart(session, stairs, parts)) return writeWhole(stairs);
//
// The faces of the solids remember what kind of part they belong to (FaceHist::kind); heights and plans tell which one.
#pragma once

#include "module/export/geometry/ElementShape.h"
#include "module/export/products/StairPlans.h"
#include "module/export/products/StairRuns.h"

class ExportSession;

struct StairPart {
    StairPlace place;
    IFCRange heights;
    StairPlan plan;
    ElementShape shape;    // may be empty, when what it shows belongs to another part
};

struct StairParts {
    std::vector<StairPart> landings, runs;    // one landing less
    std::vector<ElementShape> stringers;
};
// Fails when anything is left that belongs to no part.
Err takeApart(const ExportSession& session, const Stairs_Legacy& stairs, StairParts& parts);
