#include "host/base/DebugModes.h"

#include <cstdlib>

namespace {

constinit DebugModes::DebugMode* newestMode = nullptr;

// Returns whether a comma-separated list contains the name.
bool containsName(std::string_view names, std::string_view name) {
    while (!names.empty()) {
        const std::size_t comma = names.find(',');
        if (names.substr(0, comma) == name) return true;
        names.remove_prefix(comma == std::string_view::npos ? names.size() : comma + 1);
    }
    return false;
}

bool isSetByEnvironment(const char* name) {
    const char* names = std::getenv("QUORBIN_DEBUG");
    return names && containsName(names, name);
}

}    // namespace

namespace DebugModes {

DebugMode::DebugMode(const char* name, const char* help)
    : name_(name), help_(help), isSet_(isSetByEnvironment(name)), next_(newestMode) {
    newestMode = this;
}

DebugMode::~DebugMode() {
    DebugMode** link = &newestMode;
    while (*link != this) link = &(*link)->next_;
    *link = next_;
}

DebugMode* find(std::string_view name) {
    for (DebugMode* mode = newestMode; mode; mode = mode->next_) {
        if (mode->name_ == name) return mode;
    }
    return nullptr;
}

DebugMode IFCCalculateDoorOperationTypes("IFCCalculateDoorOperationTypes",
                                         "Finds a door's operation type from its swing");
DebugMode BlockTimer_ForceXML("BlockTimer_ForceXML", "Writes the times in the journal as XML elements");

}    // namespace DebugModes
