// Elements that an import adds to the document.
#pragma once

#include <memory>

#include "host/base/AString.h"
#include "host/base/ElementId.h"

class ADocument;
class Element;

ElementId addElementToDocument(ADocument& document, std::unique_ptr<Element> element, const AString& comments);

// Writes the text whether the element has the parameter already or not.
void setOrAddText(Element& element, ElementId parameter, const AString& text);
// In the parameter for comments that elements or types have. An empty text changes nothing.
void setElementComments(Element& element, const AString& comments);
