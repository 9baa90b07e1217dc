// The styles that an export has written. A style that was rolled back is written again when somebody asks for it.
//
// Functions that create one are operations of ExportSession: MaterialStyles.cpp, LineStyles.cpp, FillStyles.cpp and
// Annotations.cpp.
#pragma once

#include <tuple>
#include <vector>

#include "host/document/display/Styles.h"
#include "module/common/PaperScale.h"
#include "module/toolkit/EntityCache.h"

struct ExportStyles {
    EntityCache<ElementId> materials;
    EntityCache<std::pair<ElementId, double>> lines;                     // with the scale of what is drawn on paper
    EntityCache<std::tuple<ElementId, PackedColor, double>> fills;       // likewise
    EntityCache<ElementId> texts;
    EntityCache<int> continuousFont;                                     // a single one
    int numberedLines = 0;                                               // styles that have no name but a number
};

// Red, green and blue from 0 to 1, as the file has them.
IFCAnyHandle createColour(IFCFileOwner& file, PackedColor color);

// Of dashes and gaps by turns. Empty for a line without gaps, which is a continuous one.
IFCAnyHandle createDashes(IFCFileOwner& file, const IFCLabel& name, const std::vector<double>& lengths, double scale);
