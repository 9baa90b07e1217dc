// The pens that draw lines as wide as styles want them.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImporterIFC;

// A pen of that width; one that the import hasn't used yet gets it when there is none. The first pen for a width that can't be
// read, and then it fails.
Err getPenForSizeSelect(const EDMSelect& width, ImporterIFC& importer, int& pen);
