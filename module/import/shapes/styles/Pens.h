// Finds pens for the line widths of styles.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImportSession;

// Returns a pen of that width. If there is none, a pen that the import hasn't used yet gets it, or else the nearest one
// is returned. Fails, and leaves `pen` unchanged, if the width can't be read.
Err getPenForSizeSelect(const EDMSelect& width, ImportSession& session, int& pen);
