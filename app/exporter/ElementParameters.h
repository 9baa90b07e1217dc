// Reads parameters that users have set or an import has kept, but not imported properties of the same names.
#pragma once

#include "ExporterIFC.h"
#include "host/document/model/Element.h"

// Returns the parameter's text, or an empty one if there is no such parameter. With `alsoSearchType`, the element's
// type is searched, too.
AString getText(const Element& element, ElementId parameter);
AString getText(const Element& element, const AString& name, bool alsoSearchType = false);
std::optional<double> getNumber(const Element& element, const AString& name);
std::optional<bool> getYesNo(const Element& element, const AString& name);

bool isImported(const Element& element);

// Returns "IfcSite" or "IfcBuilding" if the element was imported from a site or building, not from a storey, and has
// got no level since. Otherwise, returns an empty text.
AString getContainerClassInFile(const Element& element);
