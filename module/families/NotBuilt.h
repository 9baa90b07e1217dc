#pragma once

#include "host/base/Exceptions.h"

// Callers must not take a function that does nothing yet for one that works.
[[noreturn]] inline Err notBuilt(const FunctionId& function = std::source_location::current()) {
    throw InvalidOperationException(function, "This isn't built yet.");
}
