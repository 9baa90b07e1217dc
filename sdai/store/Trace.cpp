#include "sdai/store/Trace.h"

#include <fstream>
#include <string>

#include "sdai/store/Status.h"

namespace sdai::trace {

namespace {

struct State {
    std::string file;
    bool isTracing = false;
    const char* lastOperation = nullptr;
    std::string unwrittenLines;
};
State& state() {
    static State instance;
    return instance;
}

// Moves the lines to the trace file. Keeps them if it can't be written, for example because its folder doesn't exist
// yet.
void write(std::string& lines) {
    std::ofstream file(state().file, std::ios::app);
    if (file << lines) lines.clear();
}

}    // namespace

void setFile(const char* file) { state().file = toStringView(file); }

void start() {
    state().isTracing = true;
    watchCalls();
}

void end() {
    if (!state().unwrittenLines.empty()) write(state().unwrittenLines);
    state() = {};
}

void noteCall(const char* operation, int statusBefore) {
    State& current = state();
    if (!current.isTracing) return;
    if (current.lastOperation && statusBefore) {
        current.unwrittenLines += current.lastOperation;
        current.unwrittenLines += ": ";
        current.unwrittenLines += edmiGetErrorText(statusBefore);
        current.unwrittenLines += '\n';
        write(current.unwrittenLines);
    }
    current.lastOperation = operation;
}

}    // namespace sdai::trace
