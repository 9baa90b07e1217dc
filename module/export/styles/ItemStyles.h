// Gives styles to single items of a representation.
//
//   setStyleForRepresentationItem(session, {}, solid);
//
// By default, the style is that of the current element: surfaces and solids get its material, sets of curves and filled
// areas its line style. Items in IFC2x2 files get no styles. A transaction is needed.
#pragma once

#include "module/export/session/ExportSession.h"

struct ItemStyle {
    ElementId pattern;             // of a filled area
    std::uint32_t colour = 0;      // packed, red in the lowest byte
    ElementId lineStyle;           // -1 for that of the element
    double patternRotation = 0;    // from the axes of the item to those of the pattern, in radians
    bool isPatternMirrored = false;
};

// Styles the item. Returns its line style, or an empty handle if it has none.
IFCAnyHandle setStyleForRepresentationItem(ExportSession& session, const ItemStyle& style, const IFCAnyHandle& item);
