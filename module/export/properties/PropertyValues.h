// Creates properties with a single value, for property sets.
//
//   createLabelProperty(file, "Reference", "Brick 240");
//   createLabelPropertyFromElement(file, "Reference", &wall, type, "Mark");    // if the parameter has a value
//
// Lengths, areas and volumes are in the units of the file, and angles in degrees.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ElementId.h"

class Element;
class ElementType;
class IFCFileOwner;

// --- from a value ------------------------------------------------------------------------------------------------
IFCAnyHandle createLabelProperty(IFCFileOwner& file, const AString& name, const AString& text);
IFCAnyHandle createIdentifierProperty(IFCFileOwner& file, const AString& name, const AString& text);
IFCAnyHandle createRealProperty(IFCFileOwner& file, const AString& name, double value);
IFCAnyHandle createAreaMeasureProperty(IFCFileOwner& file, const AString& name, double value);
IFCAnyHandle createVolumeMeasureProperty(IFCFileOwner& file, const AString& name, double value);
IFCAnyHandle createPlaneAngleMeasureProperty(IFCFileOwner& file, const AString& name, double value);
// Writes a length that isn't positive as an IfcLengthMeasure, with a warning.
IFCAnyHandle createPositiveLengthMeasureProperty(IFCFileOwner& file, const AString& name, double value);

// --- shared by all elements with the same value ------------------------------------------------------------------
// Names are compared without case. Of integers, only 0 is shared, and of lengths only 0 and 1.
IFCAnyHandle createBooleanPropertyWithCache(IFCFileOwner& file, const AString& name, int value);
IFCAnyHandle createIntegerPropertyWithCache(IFCFileOwner& file, const AString& name, int value);
IFCAnyHandle createLengthMeasurePropertyWithCache(IFCFileOwner& file, const AString& name, double value);

// --- from a parameter of an element or its type ------------------------------------------------------------------
// These return an empty handle if there is no such parameter, it has another type, or its text is empty.
// ElementParameters.h explains how parameters are found.
IFCAnyHandle createLabelPropertyFromElement(IFCFileOwner& file, const AString& name, const Element* element,
                                            const ElementType* type, const AString& parameterName);
IFCAnyHandle createIdentifierPropertyFromElement(IFCFileOwner& file, const AString& name, const Element* element,
                                                 const ElementType* type, const AString& parameterName);

// These functions take the text from the first of three parameters that has one: the parameter with the property's
// name, the one with the same name as `builtInParameter`, or the type's own parameter `typeParameter`. The last one
// gives a property even if its text is empty. Either id may be invalid.
IFCAnyHandle createLabelPropertyFromElementOrBuiltIn(IFCFileOwner& file, const AString& name, const Element* element,
                                                     const ElementType* type, ElementId builtInParameter,
                                                     ElementId typeParameter);
IFCAnyHandle createIdentifierPropertyFromElementOrBuiltIn(IFCFileOwner& file, const AString& name,
                                                          const Element* element, const ElementType* type,
                                                          ElementId builtInParameter, ElementId typeParameter);
