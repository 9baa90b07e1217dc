// Reports on reading or writing a file. When this object is destroyed, it saves the log, and passes the numbers of
// warnings and errors to the caller, even after a failure.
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

    // Sets the call's status. After a failure, its text is the log's last error, if there is one.
    void setCallStatus(int code) const { code ? setStatus(code, log.lastError()) : setStatus(code); }

    FileLog log;

private:
    const char* logFile_;
    int* warnings_;
    int* errors_;
};

}    // namespace sdai
