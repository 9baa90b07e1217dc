// What a single item of a representation looks like.
//
//   setStyleForRepresentationItem(session, {}, solid);
//
// It takes after the element that is being exported: surfaces and solids have its material, sets of curves and filled areas
// its line style. IFC2x2 files have no styles. A transaction is needed.
#pragma once

#include "module/export/session/ExportSession.h"

// Of a filled area.
struct ItemFill {
    ElementId pattern;
    std::uint32_t colour = 0;    // packed, red in the lowest byte
};

// Returns the line style that the item got; an empty handle when it got none.
IFCAnyHandle setStyleForRepresentationItem(ExportSession& session, const ItemFill& fill, const IFCAnyHandle& item);
