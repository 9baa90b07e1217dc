// The journal of a session: what was done, and how long it took.
//
//   Journal::comment("IfcWall: %d", count);
//
//   BlockTimer timer(verboseIFC.isSet(), "createFamilyCommon id = %d", id);
//
// The journal is appended to the file that the environment variable QUORBIN_JOURNAL names, if any.
#pragma once

#include <chrono>

#include "host/base/AString.h"

namespace Journal {

void write(const AString& line);

template <class... Arguments>
void comment(const char* format, const Arguments&... arguments) {
    write(AString::format(format, arguments...));
}

// Whether a recorded session is being replayed.
bool isPlaying();
void setPlaying(bool playing);

}    // namespace Journal

// Records in the journal how long a block took: as text or, with the switch BlockTimer_ForceXML, as an XML element.
class BlockTimer {
public:
    template <class... Arguments>
    BlockTimer(bool enabled, const char* label, const Arguments&... arguments) : enabled_(enabled) {
        if (enabled) start(AString::format(label, arguments...));
    }
    ~BlockTimer() {
        if (enabled_) stop();
    }
    BlockTimer(const BlockTimer&) = delete;
    BlockTimer& operator=(const BlockTimer&) = delete;

private:
    void start(const AString& label);
    void stop();

    bool enabled_;
    AString label_;
    std::chrono::steady_clock::time_point start_;
};
