// Writes assemblies: groups of the document, and in-place families that have parts. Most have no geometry of their own.
#pragma once

#include "app/exporter/Output.h"

// Returns the elements that an in-place component consists of. Returns an empty list for other elements, and for copies
// of the component, which have geometry instead.
std::vector<ElementId> findParts(const Element& element);
// Returns false if a part can't be written.
bool writeParts(Output& output, const std::vector<ElementId>& parts);

// Writes all assemblies, and groups of rooms as zones. Call this once their parts are written.
void writeAssemblies(Output& output);
