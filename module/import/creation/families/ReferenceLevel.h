// Finds the level of a family to which its plan drawings belong.
#pragma once

#include "host/base/ElementId.h"

class ADocument;

// The level of a family at height 0, with its plan and the plan's sketch plane. All ids are -1 if there is none.
struct ReferenceLevel {
    ElementId sketchPlane, view, level;
};
ReferenceLevel findReferenceLevelSketchPlane(const ADocument& document, ElementId family);
