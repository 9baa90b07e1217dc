// Wholes and their parts. Most show nothing else: curtain walls, families in place, assemblies, and the groups of the document.
#pragma once

#include "app/exporter/Output.h"

// The products that a curtain wall or a family in place holds together. Empty for others.
std::vector<ElementId> findParts(const Element& element);
// Whether it shows the parts of another whole, as the copy of a curtain wall does, and one that has got the type of another. Such come last.
bool isCopyOfWhole(const Element& element);
// False when one of its parts can't be written.
bool writeWhole(Output& output, const Element& whole, std::vector<ElementId> parts);

// Once all parts are written.
void joinWholes(Output& output);
