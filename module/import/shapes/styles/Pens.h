// Finds pens for the line widths of styles.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImportSession;

// Returns a pen of that width, or the first pen if the width is a text such as "by layer". If no pen has that width, a
// free one gets it, or else the nearest is returned. A pen is free if the import doesn't use it yet and, unless the
// project is new, no line style does. Fails, and leaves `pen` unchanged, if the width can't be read.
Err getPenForSizeSelect(const EDMSelect& width, ImportSession& session, int& pen);
