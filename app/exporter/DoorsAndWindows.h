#pragma once

#include "app/exporter/ElementClass.h"

// Returns true for family instances that are written as doors or windows.
bool isDoorOrWindow(const Element& element, const ElementClass& kind);
// Writes the overall size, unless it is set already, and the base quantities if the session exports quantities.
void writeSizes(ExporterIFC& session, const IFCAnyHandle& doorOrWindow, const Element& element);
