#pragma once

#include "host/model/ADocument.h"

// Texts that are written whether the element has them already or not.
void setOrAddText(Element& element, ElementId parameter, const AString& text);
// Of the project as a whole: its ids and address. A family has none of them.
void setProjectParameter(ADocument& document, ElementId parameter, const AString& text);
