// The names and tags that an export writes for the element at hand, made of its names and ids.
#pragma once

#include "IFCLabel.h"

class Element;
class ElementType;
struct Exporter;

// "Wall:Brick 240:184712", and with a number from 0 on "Wall:Brick 240:184712:3".
IFCLabel createElementNameLabel(const Exporter& exporter, int number);
// The same with the names of its family and type.
IFCLabel createTypeNameLabel(const Exporter& exporter, int number);

// The element's number in the document; "NULL" without an element.
IFCLabel createElementIdLabel(const Element* element);

// "Window:Fixed 120", as their file calls them.
AString getFamilyAndTypeName(const ElementType& type);
// What the property "Reference" says.
const AString& getReferenceName(const Exporter& exporter);
