// The styles that an export has written. A style that was rolled back is written again when somebody asks for it.
//
// Functions that create one are operations of ExportSession: styles/MaterialStyles.cpp, styles/LineStyles.cpp,
// styles/FillStyles.cpp and products/Annotations.cpp.
#pragma once

#include <tuple>

#include "host/document/display/Styles.h"
#include "module/common/PaperScale.h"
#include "module/toolkit/EntityCache.h"

struct ExportStyles {
    EntityCache<ElementId> materials;
    EntityCache<IFCAnyHandle> looks;    // of written materials
    EntityCache<ElementId> lines;
    EntityCache<std::tuple<ElementId, PackedColor, double, double, bool>> fills;    // likewise
    EntityCache<ElementId> texts;
    EntityCache<int> continuousFont;    // a single one
    int numberedLines = 0;              // styles that have no name but a number
};
