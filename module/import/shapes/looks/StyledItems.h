// From an item of a shape to its look. A file gives an item styles of several kinds; each reader asks for the kind that
// it can use, and says what is to change:
//
//   processIFCStyledByItem(item, session, StyleKind::Curve, {.curves = &loop});
//
// An item without such a style stays as it is. The kinds and their converters are a table in StyledItems.cpp; each
// style is converted once.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/geometry/solids/Geometry.h"

struct IFCImportData;
class ImportSession;

enum class StyleKind { Curve, Surface, FillArea, Text };

// What a converter may change. What is null is not wanted.
struct StyledTarget {
    CurveLoop* curves = nullptr;        // just made
    GFace* face = nullptr;              // of an area, which gets its filling
    GNode* node = nullptr;              // shapes that were drawn; what has a look already keeps it
    IFCImportData* record = nullptr;    // of a material or a text
    ElementId* styleId = nullptr;       // gets what the style became in the document
};

// A style that can't be read costs the look alone, and the user is told.
void processIFCStyledByItem(const IFCAnyHandle& item, ImportSession& session, StyleKind kind,
                            const StyledTarget& target);
// The same for an IfcStyledItem, which materials have without any item. Answers 0 when there is no such style, and
// otherwise what its converter answers.
Err processIFCStyledItem(const IFCAnyHandle& styledItem, ImportSession& session, StyleKind kind,
                         const StyledTarget& target);
