// Creates the names and tags with which an export writes the current element.
#pragma once

#include "IFCLabel.h"

class Element;
class ElementType;
struct Exporter;

// Returns the element's type, name and id, such as "Brick 240:Garden wall:184712". A number from 0 on is appended:
// "Brick 240:Garden wall:184712:3".
IFCLabel createElementNameLabel(const Exporter& exporter, int number);
// Returns the names of the element's family and type, such as "Window:Fixed 120" or, with a number from 0 on,
// "Window:Fixed 120:3".
IFCLabel createTypeNameLabel(const Exporter& exporter, int number);

// Returns the element's id, or "NULL" for a null element.
IFCLabel createElementIdLabel(const Element* element);

// Returns the names of the family and the type, as in "Window:Fixed 120", or only one if the other is empty or equal.
// Imported types have the names from their file, unless users have renamed them.
AString getFamilyAndTypeName(const ElementType& type);
// Returns the current element's value for the property "Reference": the names of its family and type.
const AString& getReferenceName(const Exporter& exporter);
