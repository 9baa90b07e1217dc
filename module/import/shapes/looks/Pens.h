// The pens that draw lines as wide as styles want them.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImportSession;

// A pen of that width; one that the import hasn't used yet gets it when there is none. The first pen for a width that
// can't be read, and then it fails.
Err getPenForSizeSelect(const EDMSelect& width, ImportSession& session, int& pen);
