// Walls, and columns through several storeys: some files want a piece of each on every storey.
#pragma once

#include <set>
#include <vector>

#include "ExporterIFC.h"
#include "IFCValueRecords.h"

struct StoreyPiece {
    ElementId level;
    IFCRange heights;
};

// Each from one floor of its building to the next. What lies below all storeys belongs to the lowest. Of two storeys at
// one height, one of the element's own counts.
std::vector<StoreyPiece> findStoreyPieces(ExporterIFC& session, const Element& element,
                                          const std::set<ElementId>& ownLevels, double bottom, double top);
