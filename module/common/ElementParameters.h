// Finds parameters by name, as users type it: "NameOverride", "name override" and "Name_Override" are the same. Many of
// them control an export.
//
// The element is searched first and then its type; either may be null. In each, the group "IFC Parameters" comes first.
// Empty texts are ignored.
#pragma once

#include <optional>

#include "IFCLabel.h"
#include "host/document/model/ParameterValue.h"

class Element;
class ElementType;

// Returns a text, an integer or a real number. The functions for one kind return nothing if the parameter is of
// another.
std::optional<ParameterValue> getParameterByName(const Element* element, const ElementType* type, const AString& name);
std::optional<AString> getStringParameterByName(const Element* element, const ElementType* type, const AString& name);

// Find parameters that control an export, set by users or kept by an import. Properties from imported sets are ignored,
// even if they have the same name.
std::optional<ParameterValue> getValueOutsideSets(const Element* element, const ElementType* type, const AString& name);
std::optional<AString> getTextOutsideSets(const Element* element, const ElementType* type, const AString& name);

std::optional<int> getIntegerParameterByName(const Element* element, const ElementType* type, const AString& name);
// Returns nothing if there is no such parameter, or if its value is "unknown".
std::optional<bool> getYesNoParameterByName(const Element* element, const ElementType* type, const AString& name);
// Returns the number in the host's unit, such as feet, but temperatures in the unit of the file.
std::optional<double> getDoubleParameterByName(const Element* element, const ElementType* type, const AString& name);
// Returns a length, angle, area or volume in the host's unit. Ignores properties from imported sets, where the name may
// mean something else.
std::optional<double> getMeasureOutsideSets(const Element* element, const ElementType* type, const AString& name);
// Like getMeasureOutsideSets, but returns a length in the unit of the file.
std::optional<double> getScaledDoubleParameterByName(double fileUnitsPerFoot, const Element* element,
                                                     const ElementType* type, const AString& name);

// Returns the text of the element's own parameter, or `fallback`.
IFCLabel getStringParameterOverride(const Element& element, const AString& name, const IFCLabel& fallback);
IFCLabel getNameOverride(const Element& element, const IFCLabel& fallback);    // reads "NameOverride"
// Reads "ObjectTypeOverride", but ignores a text from a file if the element's type has changed since the import.
IFCLabel getObjectTypeOverride(const Element& element, const IFCLabel& fallback);
IFCLabel getDescriptionOverride(const Element& element, const IFCLabel& fallback);    // reads "IfcDescription"

// Returns whether the current export has used this parameter of the group "IFC Parameters". This serves to warn users
// about parameters that have no effect.
bool isParameterUsed(ElementId parameter);
void markParameterUsed(ElementId parameter);    // for code that doesn't use the functions above
void forgetUsedParameters();
