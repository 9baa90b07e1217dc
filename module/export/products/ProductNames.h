// Returns names and tags of products and their parts, as they are written. See also ExporterIFCUtils::getProductNames.
#pragma once

#include "IFCValueRecords.h"

class Element;
struct Exporter;

// Returns the names of a part, which are those of the assembly, except that the name is its long one with the part's
// number, such as "Stair:Concrete:184712:1". `exporter` must describe the assembly.
IFCProductNames getNamesOfPart(const Exporter& exporter, const Element& assembly, int partNumber);
// Returns the tag that a file or user has given the element, or else its number. Copies don't keep a tag from a file.
IFCLabel getTagOf(const Element& element);
