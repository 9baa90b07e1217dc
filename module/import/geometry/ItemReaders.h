// Which reader takes which kind of representation item. A new reader is declared below and gets its row in
// ItemReaders.cpp; until then the row has none, the item answers kUnsupported, and the user is told once of its kind.
#pragma once

#include "module/import/geometry/RepresentationReader.h"

using ItemReader = Err (*)(const IFCAnyHandle& item, ImporterIFC& importer, const ShapeTarget& target);

// Which styles of the file an item may wear.
enum class ItemStyles { None, Curves, SurfacesAndCurves };

struct ItemRow {
    IFCEntityType type;      // with its subtypes
    ItemReader read;         // null: not yet
    ItemStyles styles;
    // An instance stands for a mapped item and for nothing else.
    bool fitsInstance = false;
};

// Null for a kind that no row has.
const ItemRow* findItemRow(const IFCAnyHandle& item);

// --- the readers ---
Err readCurveItem(const IFCAnyHandle& item, ImporterIFC& importer, const ShapeTarget& target);
