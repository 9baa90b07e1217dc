// Tells somebody who waits at a terminal what is being done.
#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

#include "host/base/Progress.h"

// Once it takes more than a second, for what doesn't say how far it is.
//
//   const Progress progress("Reading house.ifc");
class Progress {
public:
    explicit Progress(std::string activity);
    ~Progress();
    Progress(const Progress&) = delete;
    Progress& operator=(const Progress&) = delete;

private:
    void show();

    const std::string activity_;
    std::mutex mutex_;
    std::condition_variable ended_;
    bool hasEnded_ = false;
    std::thread thread_;
};

// How much is done of what does say it. The last line of the terminal is left as it was found.
class TerminalProgress : public ProgressListener {
public:
    TerminalProgress();
    ~TerminalProgress() override;

    bool onProgress(const AString& label, double done) override;

private:
    const bool isTerminal_;
    int percent_ = -1;
};
