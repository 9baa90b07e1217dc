// Switches for developers, which can be found by name while they exist.
//
//   DebugModes::DebugMode verboseIFC("VerboseIFC", "Logs what the import does");
//   if (verboseIFC.isSet()) ...
//
// The environment can turn them on: QUORBIN_DEBUG=VerboseIFC,ExtraIFCChecks
#pragma once

#include <string_view>

namespace DebugModes {

class DebugMode;
// Returns the switch with this name, or null.
DebugMode* find(std::string_view name);

class DebugMode {
public:
    // Both arguments must be string literals.
    DebugMode(const char* name, const char* help);
    ~DebugMode();
    DebugMode(const DebugMode&) = delete;
    DebugMode& operator=(const DebugMode&) = delete;

    bool isSet() const { return isSet_; }
    void set(bool on) { isSet_ = on; }
    const char* name() const { return name_; }
    const char* help() const { return help_; }

private:
    friend DebugMode* find(std::string_view name);

    const char* name_;
    const char* help_;
    bool isSet_;
    DebugMode* next_;
};

// Turns a switch on or off until the scope ends.
class DebugModeScope {
public:
    DebugModeScope(DebugMode& mode, bool on) : mode_(mode), previous_(mode.isSet()) { mode.set(on); }
    ~DebugModeScope() { mode_.set(previous_); }
    DebugModeScope(const DebugModeScope&) = delete;
    DebugModeScope& operator=(const DebugModeScope&) = delete;

private:
    DebugMode& mode_;
    bool previous_;
};

extern DebugMode IFCCalculateDoorOperationTypes;
extern DebugMode BlockTimer_ForceXML;

}    // namespace DebugModes
