// Finds the heights at which walls and columns are split, for files that need a separate piece on each storey.
#pragma once

#include <set>
#include <vector>

#include "ExporterIFC.h"
#include "IFCValueRecords.h"

struct StoreyPiece {
    ElementId level;
    IFCRange heights;
};

// Divides the range from `bottom` to `top` at the storeys of the element's building. The part below all storeys belongs
// to the lowest. Storeys up to 10 cm apart count as one, on one of the `preferredLevels` if possible. Heights are in
// feet.
std::vector<StoreyPiece> findStoreyPieces(ExporterIFC& session, const Element& element,
                                          const std::set<ElementId>& preferredLevels, double bottom, double top);
