// How large a hole is in what it goes through: as deep as that is thick, and as wide and high as it looks from there.
// Others take the measures of openings off those of the host.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCValueRecords.h"
#include "module/export/products/HostHoles.h"

class ExportSession;

// In a host, or in its piece between two heights. Nothing for what has no outline, or one that doesn't tell how the
// hole looks.
void measureOpening(ExportSession& session, const IFCAnyHandle& opening, const Element& host, const IFCRange* heights,
                    HostCut hole);
