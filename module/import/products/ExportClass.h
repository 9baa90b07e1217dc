// What an element was in its file, for the next export. Most categories say it by themselves: a wall is exported as a
// wall. A member of a truss is a generic model here, and has to remember.
#pragma once

#include "host/base/ElementId.h"
#include "module/import/creation/PropertyMap.h"
#include "module/import/session/Relations.h"

class ADocument;
class ImportSession;

// Adds the properties "IFCExportAs" and "IFCExportType" where the category would lead an export to another class or
// predefined type.
void keepExportClass(const ObjectInFile& product, ElementId category, const ADocument& document,
                     IFCPropertyMap& properties);
// Adds the attribute's value, as one of that type, unless it has none or the usual one.
void keepAttribute(const IFCAnyHandle& entity, const char* attribute, const char* type, const AString& parameter,
                   IFCPropertyMap& properties, const char* usual = nullptr);
// Adds the attributes of its class, such as the diameter of a bar: "IfcNominalDiameter". Not the size of a door that
// has an opening for itself, which users may change, unless the door is built in place.
void keepOwnAttributes(const ObjectInFile& product, ImportSession& session, IFCPropertyMap& properties,
                       bool isInPlace = false);
