#pragma once

#include "app/exporter/ElementClass.h"

// Returns true for family instances that are written as doors or windows.
bool isDoorOrWindow(const Element& element, const ElementClass& kind);
// Writes the overall size if no opening has provided it and, if the session exports quantities, the base quantities.
void writeSizes(ExporterIFC& session, const IFCAnyHandle& insert, const Element& element);
