// Returns names and tags of products and their parts, as they are written. See also ExporterIFCUtils::getProductNames.
#pragma once

#include "IFCValueRecords.h"

class Element;
struct Exporter;

// Returns the names of a part: those of the assembly, but with the part's number in the name, as in
// "Stair:Concrete:184712:1". If the assembly has a "NameOverride", its parts get this name, without a number.
// `exporter` must describe the assembly.
IFCProductNames getNamesOfPart(const Exporter& exporter, const Element& assembly, int partNumber);
// Returns the tag that a file or user has given the element, or else the element's id. Copies don't keep a tag from a
// file.
IFCLabel getTagOf(const Element& element);
