// What an import had to say otherwise than the file, as long as users leave it like that: names that the document wants only once,
// and materials that a product is made of but doesn't show.
#pragma once

#include "host/base/AString.h"

class Element;

// The element has the name that the document could give it; this one was meant.
void keepNameOfFile(const Element& element, const AString& name);
// Its own name, unless an import had to change that.
AString getNameOfFile(const Element& element);

// Remembers of what the element is built now.
void keepMaterialsOfFile(const Element& element);
// False when its type has got other materials since, or the element another type.
bool hasMaterialsOfFile(const Element& element);
