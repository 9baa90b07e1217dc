// What elements are called in a file. The user's own words come first, in the parameters "NameOverride", "IfcDescription" and
// "ObjectTypeOverride".
#pragma once

#include "ExporterIFC.h"
#include "IFCLabel.h"
#include "host/document/model/Element.h"

// The text of a parameter, found by its id or its name; empty without one. Properties of a file that are called so aren't meant.
AString getText(const Element& element, ElementId parameter);
AString getText(const Element& element, const AString& name);
std::optional<double> getNumber(const Element& element, const AString& caption);
std::optional<bool> getYesNo(const Element& element, const AString& caption);

bool isImported(const Element& element);

// Components without a name show that of their shape, but what a file left nameless stays so.
AString getOwnName(const Element& element);
// What came from a file keeps the name that it had there; others are told apart by their families and numbers.
IFCLabel getElementName(const Element& element);
IFCLabel getElementDescription(const Element& element);
IFCLabel getObjectType(const Element& element);    // family and type
IFCLabel getTag(const Element& element);

// "IfcSite" or "IfcBuilding" for what stood there in its file, in no storey, and has got no level since.
AString findPlaceInFile(const Element& element);
