// A trace file with a line for each call that failed, for debugging the module.
#pragma once

namespace sdai::trace {

// Sets the path of the trace file, which is created with its first line, because its folder may not exist yet.
void setFile(const char* file);
void start();
void end();

// Called when a call begins, with the status of the previous one.
void noteCall(const char* operation, int statusBefore);

}    // namespace sdai::trace
