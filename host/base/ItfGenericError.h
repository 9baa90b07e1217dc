// The result of one step of an import or export.
#pragma once

#include "host/base/Err.h"

enum class ItfGenericError : int {
    Success = 0,
    SessionFailed = -1,
    ReadFailed = -2,
    WriteFailed = -3,
    NoPhases = 11,    // there is no document, or only that of a family
};
