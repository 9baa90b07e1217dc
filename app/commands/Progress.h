// Shows on the terminal what the program is doing.
#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

#include "host/base/Progress.h"

// Shows the elapsed time of an activity in the terminal, if it takes more than a second.
//
//   const ElapsedTimeDisplay display("Reading house.ifc");
class ElapsedTimeDisplay {
public:
    explicit ElapsedTimeDisplay(std::string activity);
    ~ElapsedTimeDisplay();
    ElapsedTimeDisplay(const ElapsedTimeDisplay&) = delete;
    ElapsedTimeDisplay& operator=(const ElapsedTimeDisplay&) = delete;

private:
    void show();

    const std::string activity_;
    std::mutex mutex_;
    std::condition_variable ended_;
    bool hasEnded_ = false;
    std::thread thread_;
};

// Shows the percentage of an activity that reports its progress, and clears the line at the end. Shows nothing if the
// error output isn't a terminal.
class PercentageDisplay : public ProgressListener {
public:
    PercentageDisplay();
    ~PercentageDisplay() override;

    bool onProgress(const AString& label, double fractionDone) override;

private:
    const bool isTerminal_;
    int percent_ = -1;
};
