// Elements of which their openings leave nothing: they are in the document, but nobody will find them in the model.
#pragma once

#include "host/geometry/curves/Outline.h"

class Element;

// Makes the element's shape where that might be so, and only there. The extent is that of a host before it was cut.
bool isCutAway(const Element& element, const Outline& extent);
