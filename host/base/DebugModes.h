// Switches for developers, known by name while they exist.
//
//   DebugModes::DebugMode verboseIFC("VerboseIFC", "Says what the import does");
//   if (verboseIFC.isSet()) ...
//
// The environment sets them at their creation: QUORBIN_DEBUG=VerboseIFC,ExtraIFCChecks
#pragma once

#include <string_view>

namespace DebugModes {

class DebugMode;
// Null when there is none of that name.
DebugMode* find(std::string_view name);

class DebugMode {
public:
    // Both texts are literals.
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

// Sets a switch until the scope ends.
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

// The host's own.
extern DebugMode IFCCalculateDoorOperationTypes;
extern DebugMode BlockTimer_ForceXML;

}    // namespace DebugModes
