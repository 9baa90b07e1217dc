// Sets texts of elements, such as their comments.
#pragma once

#include "host/base/AString.h"
#include "host/base/ElementId.h"

class Element;

// Sets the text, and adds the parameter if the element doesn't have it.
void setOrAddText(Element& element, ElementId parameter, const AString& text);
// Sets the comments of an element or type. An empty text changes nothing.
void setElementComments(Element& element, const AString& comments);
