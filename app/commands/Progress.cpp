#include "app/commands/Progress.h"

#include <unistd.h>

#include <chrono>
#include <cstdio>

ElapsedTimeDisplay::ElapsedTimeDisplay(std::string activity) : activity_(std::move(activity)) {
    if (isatty(STDERR_FILENO)) thread_ = std::thread(&ElapsedTimeDisplay::show, this);
}

ElapsedTimeDisplay::~ElapsedTimeDisplay() {
    if (!thread_.joinable()) return;
    {
        const std::lock_guard lock(mutex_);
        hasEnded_ = true;
    }
    ended_.notify_one();
    thread_.join();
}

void ElapsedTimeDisplay::show() {
    std::unique_lock lock(mutex_);
    int seconds = 0;
    while (!ended_.wait_for(lock, std::chrono::seconds(1), [this] { return hasEnded_; }))
        std::fprintf(stderr, "\r%s, %d s", activity_.c_str(), ++seconds);
    if (seconds) std::fputs("\r\033[K", stderr);    // clears the line
}

PercentageDisplay::PercentageDisplay() : isTerminal_(isatty(STDERR_FILENO)) {}

PercentageDisplay::~PercentageDisplay() {
    if (percent_ >= 0) std::fputs("\r\033[K", stderr);
}

bool PercentageDisplay::onProgress(const AString& label, double fractionDone) {
    const int percent = static_cast<int>(fractionDone * 100);
    if (isTerminal_ && percent != percent_)
        std::fprintf(stderr, "\r%s, %d %%\033[K", label.toUtf8().c_str(), percent_ = percent);
    return true;
}
