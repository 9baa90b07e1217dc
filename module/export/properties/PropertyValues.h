// Properties with a single value, the stuff of property sets.
//
//   createLabelProperty(file, "Reference", "Brick 240");
//   createLabelPropertyFromElement(file, "Reference", &wall, type, "Mark");    // when the user has said so
//
// Lengths, areas and volumes are in the units of the file.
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
// A length that isn't positive is written as a plain one, with a warning.
IFCAnyHandle createPositiveLengthMeasureProperty(IFCFileOwner& file, const AString& name, double value);

// --- shared by all elements that say the same --------------------------------------------------------------------
// Names match whatever their case. Of integers only 0 is shared, of lengths 0 and 1: others hardly meet.
IFCAnyHandle createBooleanPropertyWithCache(IFCFileOwner& file, const AString& name, int value);
IFCAnyHandle createIntegerPropertyWithCache(IFCFileOwner& file, const AString& name, int value);
IFCAnyHandle createLengthMeasurePropertyWithCache(IFCFileOwner& file, const AString& name, double value);

// --- from a parameter of an element or its type ------------------------------------------------------------------
// An empty handle when there is no such parameter, it is of another kind, or its text is empty. How parameters are
// found is told in ElementParameters.h.
IFCAnyHandle createLabelPropertyFromElement(IFCFileOwner& file, const AString& name, const Element* element,
                                            const ElementType* type, const AString& parameter);
IFCAnyHandle createIdentifierPropertyFromElement(IFCFileOwner& file, const AString& name, const Element* element,
                                                 const ElementType* type, const AString& parameter);

// From the parameter named like the property, else from the one named like the host's `namesake`, else from the type's
// own `ofType`, which gives a property even without a text. Either id may be none.
IFCAnyHandle createLabelPropertyFromElementOrBuiltIn(IFCFileOwner& file, const AString& name, const Element* element,
                                                     const ElementType* type, ElementId namesake, ElementId ofType);
IFCAnyHandle createIdentifierPropertyFromElementOrBuiltIn(IFCFileOwner& file, const AString& name,
                                                          const Element* element, const ElementType* type,
                                                          ElementId namesake, ElementId ofType);
