// What a call that reads or writes a file owes its caller, whatever becomes of the file: a log and two counts.
#pragma once

#include <string>

#include "sdai/files/FileLog.h"
#include "sdai/store/Status.h"

namespace sdai {

class FileReport {
public:
    // `logFile`, `warnings` and `errors` may be null.
    FileReport(const std::string& title, const char* logFile, int* warnings, int* errors)
        : log(title), logFile_(logFile), warnings_(warnings), errors_(errors) {}
    ~FileReport() {
        if (warnings_) *warnings_ = log.warnings();
        if (errors_) *errors_ = log.errors();
        log.save(logFile_);
    }
    FileReport(const FileReport&) = delete;
    FileReport& operator=(const FileReport&) = delete;

    // The call's status, with what the log says last about a failure.
    void finish(int code) const { code ? setStatus(code, log.lastError()) : setStatus(code); }

    FileLog log;

private:
    const char* logFile_;
    int* warnings_;
    int* errors_;
};

}    // namespace sdai
