// Finds the styles of a representation item. An item may have styles of several kinds. Each reader asks for the kind
// that it can use, and passes what is to be changed:
//
//   processIFCStyledByItem(item, session, StyleKind::Curve, {.curves = &loop});
//
// An item without such a style stays as it is. StyledItems.cpp has a table of the kinds and their converters.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/geometry/solids/Geometry.h"

struct IFCImportData;
class ImportSession;

enum class StyleKind { Curve, Surface, FillArea, Text };

// The objects that receive a style, or data about it. Any of them may be null.
struct StyledTarget {
    CurveLoop* curves = nullptr;        // these curves get the line style
    GFace* face = nullptr;              // this face gets the filling
    GNode* node = nullptr;              // gets the material or line style, except for parts that have one
    IFCImportData* record = nullptr;    // receives the appearance of a material or a text
    ElementId* styleId = nullptr;       // returns the style's counterpart in the document
};

// Applies the item's style to the target. If it can't be read, the item does without it, and the user is warned.
void processIFCStyledByItem(const IFCAnyHandle& item, ImportSession& session, StyleKind kind,
                            const StyledTarget& target);
// Applies the first style of this kind to the target. Also works for materials, whose IfcStyledItem has no
// representation item. Returns 0 if there is no such style, and otherwise the result of its converter.
Err processIFCStyledItem(const IFCAnyHandle& styledItem, ImportSession& session, StyleKind kind,
                         const StyledTarget& target);
