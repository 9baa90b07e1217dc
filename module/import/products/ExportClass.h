// Stores the IFC class of an element for the next export unless its category determines it, and the attributes that
// only some classes have. A truss member, for example, becomes structural framing, which would be exported as a beam.
#pragma once

#include "host/base/ElementId.h"
#include "module/import/creation/PropertyMap.h"
#include "module/import/session/Relations.h"

class ADocument;
class ImportSession;

// Adds the properties "IFCExportAs" and "IFCExportType" if the category alone would give the element another class or
// predefined type.
void keepExportClass(const ObjectInFile& product, ElementId category, const ADocument& document,
                     IFCPropertyMap& properties);
// Adds the attribute's value as a property of the given type, unless it is unset, invalid or the default.
void keepAttribute(const IFCAnyHandle& entity, const char* attribute, const char* valueType, const AString& parameter,
                   IFCPropertyMap& properties, const char* defaultValue = nullptr);
// Adds attributes that only the product's class has, such as "IfcNominalDiameter" for a bar, and the GlobalId of the
// opening that the product fills. The size of a door or window is usually left out, because users may change it.
// `isInPlace` means that they can't, as in an in-place family or an assembly.
void keepOwnAttributes(const ObjectInFile& product, ImportSession& session, IFCPropertyMap& properties,
                       bool isInPlace = false);
