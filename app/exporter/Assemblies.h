// Writes assemblies with their parts: groups of the document, and in-place families that consist of elements. Most have
// no other geometry.
#pragma once

#include "app/exporter/Output.h"

// Returns what an in-place family consists of, and nothing for other elements.
std::vector<ElementId> findParts(const Element& element);
// Returns false if a part can't be written.
bool writeParts(Output& output, const std::vector<ElementId>& parts);

// Call this once all parts are written.
void writeAssemblies(Output& output);
