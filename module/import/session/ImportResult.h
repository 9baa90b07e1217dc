// What every reader of an import answers. 0 is success. Whoever calls a reader passes kImportCancelled up at once, and
// takes any other code for the failure of that one thing.
#pragma once

#include "host/base/ItfGenericError.h"

enum ImportResult : Err {
    kNotImported = 1,
    kRecordRefused = 5,        // a record can't take the data
    kSweepFailed = 6,
    kDegenerateCurve = 9,
    kUnsupported = 11,         // of a kind that nobody reads
    kSelfIntersecting = 14,
    kOpenProfile = 20,
    kImportCancelled = 42,
    kEmptyShape = 98,          // the reason is in the record, if one is known
};
