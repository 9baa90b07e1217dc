// Returns names and tags of products and their parts, as they are written. See also ExporterIFCUtils::getProductNames.
#pragma once

#include "IFCValueRecords.h"

class Element;
struct Exporter;

// Returns the names of a part: those of the assembly, with the number of the part (from 1) in the name unless the user
// has set one. The exporter is that of the assembly.
IFCProductNames getNamesOfPart(const Exporter& exporter, const Element& assembly, int part);
// Returns the tag in the file or, for copies and new elements, the element's number.
IFCLabel getTagOf(const Element& element);
