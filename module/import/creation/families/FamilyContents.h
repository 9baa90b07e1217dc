// What an import looks for among the contents of a family.
#pragma once

#include "host/base/ElementId.h"

class ADocument;

// Where the family is drawn: the plan of its level at height 0. Nothing but -1 when there is none.
struct ReferenceLevel {
    ElementId sketchPlane, view, level;
};
ReferenceLevel findReferenceLevelSketchPlane(const ADocument& document, ElementId family);
