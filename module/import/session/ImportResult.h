// What every reader of an import answers. 0 is success. Whoever calls a reader passes kImportCancelled up at once, and
// takes any other code for the failure of that one thing.
#pragma once

#include "host/base/Err.h"
