// Lengths that styles give, and the pens that draw lines so wide.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImporterIFC;

// In feet, at the scale of the representation that is being read. Fails, and changes nothing, for what is no length.
Err processIFCSizeSelect(const EDMSelect& size, ImporterIFC& importer, double& length);

// A pen of that width; one that the import hasn't used yet gets it when there is none. The first pen for a width that can't be
// read, and then it fails.
Err getPenForSizeSelect(const EDMSelect& width, ImporterIFC& importer, int& pen);
