// What the parameters of an element say, be it by users or by its file. Properties of a file that are called
// so aren't meant.
#pragma once

#include "ExporterIFC.h"
#include "host/document/model/Element.h"

// Found by the parameter's id or its name; empty without one. If asked for, the type comes second.
AString getText(const Element& element, ElementId parameter);
AString getText(const Element& element, const AString& name, bool alsoOfType = false);
std::optional<double> getNumber(const Element& element, const AString& name);
std::optional<bool> getYesNo(const Element& element, const AString& name);

bool isImported(const Element& element);

// "IfcSite" or "IfcBuilding" for what stood there in its file, in no storey, and has got no level since.
AString findPlaceInFile(const Element& element);
