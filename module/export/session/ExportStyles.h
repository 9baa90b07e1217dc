// The styles that an export has written. A style that was rolled back is written again when it is needed.
//
// They are created by member functions of ExportSession, in styles/MaterialStyles.cpp, styles/LineStyles.cpp,
// styles/FillStyles.cpp and products/Annotations.cpp.
#pragma once

#include <tuple>

#include "host/document/display/Styles.h"
#include "module/common/PaperScale.h"
#include "module/toolkit/EntityCache.h"

struct ExportStyles {
    EntityCache<ElementId> materialStyles;
    EntityCache<IFCAnyHandle> materialRepresentations;    // by IfcMaterial
    EntityCache<ElementId> lineStyles;
    // Fill patterns by id, colour, scale, rotation and mirroring.
    EntityCache<std::tuple<ElementId, PackedColor, double, double, bool>> fillStyles;
    EntityCache<ElementId> textStyleAssignments;
    EntityCache<int> continuousCurveFont;    // has a single entry
    int lastLineStyleNumber = 0;             // as in "Lines 3"
};
