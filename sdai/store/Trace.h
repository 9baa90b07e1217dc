// A file with a line for each call that was refused, for those who wonder what the module asked for.
#pragma once

namespace sdai::trace {

// The file is made with its first line: its folder may not exist yet.
void nameFile(const char* file);
void start();
void end();

// A call begins, and the one before it left this status.
void noteCall(const char* operation, int statusBefore);

}    // namespace sdai::trace
