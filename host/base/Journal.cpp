#include "host/base/Journal.h"

#include <cstdio>
#include <cstdlib>

#include "host/base/DebugModes.h"
#include "host/base/DiagnosticListener.h"

namespace {

constinit bool isReplaying = false;

class JournalFile {
public:
    JournalFile() {
        if (const char* path = std::getenv("QUORBIN_JOURNAL")) file_ = std::fopen(path, "ae");
        if (file_) std::setvbuf(file_, nullptr, _IOLBF, BUFSIZ);    // so that a crash doesn't lose the last line
    }
    ~JournalFile() {
        if (file_) std::fclose(file_);
    }

    void write(const AString& line) {
        if (file_) std::fprintf(file_, "%s\n", line.toUtf8().c_str());
    }

private:
    std::FILE* file_ = nullptr;
};

AString escapeXml(AString text) {
    text.replaceAll("&", "&amp;");
    text.replaceAll("<", "&lt;");
    text.replaceAll("\"", "&quot;");
    return text;
}

}    // namespace

void Journal::write(const AString& line) {
    static JournalFile file;
    if (DiagnosticListener* listener = DiagnosticListener::current()) {
        listener->onDiagnostic({Diagnostic::Journal, DbgSeverity::Ordinary, {}, line});
    }
    file.write(line);
}

bool Journal::isPlaying() { return isReplaying; }
void Journal::setPlaying(bool playing) { isReplaying = playing; }

void BlockTimer::start(const AString& label) {
    label_ = label;
    start_ = std::chrono::steady_clock::now();
}

void BlockTimer::stop() {
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start_).count();
    if (DebugModes::BlockTimer_ForceXML.isSet()) {
        Journal::comment("<timer label=\"%s\" seconds=\"%.6lf\"/>", escapeXml(label_), seconds);
    } else {
        Journal::comment("%s: %.6lf s", label_, seconds);
    }
}
