// The outcome of a step of an import or export that the host drives.
#pragma once

#include "host/base/Err.h"

enum class ItfGenericError : int {
    Success = 0,
    SessionFailed = -1,
    ReadFailed = -2,
    WriteFailed = -3,
    NoPhases = 11,    // the document isn't whole
};
