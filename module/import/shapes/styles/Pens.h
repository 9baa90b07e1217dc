// Finds pens for the line widths of styles.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class EDMSelect;
class ImportSession;

// Returns a pen of that width, or the first pen if the width is a text such as "by layer". If no pen has that width,
// gives it to an unused pen or, in a new project, to one that only the project's own line styles use. Failing that,
// returns the nearest pen. Fails, and leaves `pen` unchanged, if the width is invalid.
Err getPenForSizeSelect(const EDMSelect& width, ImportSession& session, int& pen);
