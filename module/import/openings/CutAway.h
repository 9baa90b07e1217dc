// Elements of which their openings leave nothing: they are in the document, but nobody will find them in the model.
#pragma once

class Element;

// Makes the element's shape where that might be so, and only there.
bool isCutAway(const Element& element);
