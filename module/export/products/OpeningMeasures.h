// Measures an opening in its host: its depth goes into the host, and its width and height are seen in that direction.
// Programs that read the file can subtract the quantities of openings from the gross quantities of the host.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCValueRecords.h"
#include "module/export/products/HostHoles.h"

class ExportSession;

// Measures a hole in a host, or in its part between two heights, and writes its quantities. Writes nothing if the file
// has no quantities, or if the hole can't be measured.
void writeQuantitiesOfHole(ExportSession& session, const IFCAnyHandle& opening, const Element& host,
                           const IFCRange* heights, HostCut hole);
