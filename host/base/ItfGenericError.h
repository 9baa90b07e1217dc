// The outcome of a step of an import or export that the host drives.
#pragma once

enum class ItfGenericError : int {
    Success = 0,
    SessionFailed = -1,
    ReadFailed = -2,
    WriteFailed = -3,
    NoPhases = 11,          // the document isn't whole
};

// The host's result code of most operations: 0 is success, what else there is the operation says.
using Err = int;
