// Wholes and their parts. Most show nothing else: families in place, assemblies, and the groups of the document.
#pragma once

#include "app/exporter/Output.h"

// The products that a family in place holds together. Empty for others.
std::vector<ElementId> findParts(const Element& element);
// False when one of them can't be written.
bool writeParts(Output& output, const std::vector<ElementId>& parts);

// Once all parts are written.
void joinWholes(Output& output);
