// What the exporter's library does for the program, which finds these functions by name.
#pragma once

#include "QuorbinApi.h"

extern "C" {

// Reads a model and writes it in the form that the extension of `out` names. Says on standard error how the file was
// or, when something fails, why. Returns the program's exit code.
QUORBIN_API int copyFile(const char* in, const char* out);

}
