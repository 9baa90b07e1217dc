#pragma once

#include "app/exporter/ElementClass.h"

// An instance that goes out as one.
bool isDoorOrWindow(const Element& element, const ElementClass& kind);
// Not every hole says how large it is, and in walls of faces there is none.
void writeSizes(ExporterIFC& session, const IFCAnyHandle& insert, const Element& element);
