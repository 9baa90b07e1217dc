// Adds elements to the document, and sets their texts.
#pragma once

#include <memory>

#include "host/base/AString.h"
#include "host/base/ElementId.h"

class ADocument;
class Element;

ElementId addElementToDocument(ADocument& document, std::unique_ptr<Element> element, const AString& comments);

// Sets the text, and adds the parameter if the element doesn't have it.
void setOrAddText(Element& element, ElementId parameter, const AString& text);
// Sets the parameter for comments that elements or types have. An empty text changes nothing.
void setElementComments(Element& element, const AString& comments);
