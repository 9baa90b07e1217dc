// Finds the styles of a representation item. It may have several kinds of them. Each reader asks for the kind that it
// can use, and passes what is to be changed:
//
//   processIFCStyledByItem(item, session, StyleKind::Curve, {.curves = &loop});
//
// An item without such a style stays as it is. StyledItems.cpp has a table of the kinds and their converters; each
// style is converted once.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/geometry/solids/Geometry.h"

struct IFCImportData;
class ImportSession;

enum class StyleKind { Curve, Surface, FillArea, Text };

// The objects that a converter changes. Any of them may be null.
struct StyledTarget {
    CurveLoop* curves = nullptr;        // get the line style
    GFace* face = nullptr;              // gets the filling
    GNode* node = nullptr;              // gets the material or line style where it has none
    IFCImportData* record = nullptr;    // of a material or a text
    ElementId* styleId = nullptr;       // returns the style's counterpart in the document
};

// Applies the item's style to the target. If it can't be read, the item does without it, and the user is warned.
void processIFCStyledByItem(const IFCAnyHandle& item, ImportSession& session, StyleKind kind,
                            const StyledTarget& target);
// The same for an IfcStyledItem; those of materials have no item. Returns 0 if there is no such style, and otherwise
// the result of its converter.
Err processIFCStyledItem(const IFCAnyHandle& styledItem, ImportSession& session, StyleKind kind,
                         const StyledTarget& target);
