// Creates the names and tags with which an export writes the current element.
#pragma once

#include "IFCLabel.h"

class Element;
class ElementType;
struct Exporter;

// Returns "Wall:Brick 240:184712" or, with a number from 0 on, "Wall:Brick 240:184712:3".
IFCLabel createElementNameLabel(const Exporter& exporter, int number);
// Returns "Wall:Brick 240" or, with a number from 0 on, "Wall:Brick 240:3".
IFCLabel createTypeNameLabel(const Exporter& exporter, int number);

// Returns the element's id, or "NULL" for a null element.
IFCLabel createElementIdLabel(const Element* element);

// Returns "Window:Fixed 120". Imported types have the names from their file, unless users have renamed them.
AString getFamilyAndTypeName(const ElementType& type);
// Returns the value for the property "Reference".
const AString& getReferenceName(const Exporter& exporter);
