#include "host/base/Progress.h"

#include <algorithm>

namespace {
ProgressListener* newestProgressListener = nullptr;
}

ProgressListener::ProgressListener() : previous_(newestProgressListener) { newestProgressListener = this; }
ProgressListener::~ProgressListener() { newestProgressListener = previous_; }

bool ProgressNotifier::setPosition(int position) {
    position_ = std::clamp(position, low_, std::max(low_, high_));
    const double fractionDone = high_ > low_ ? double(position_ - low_) / (high_ - low_) : 0;
    bool shouldContinue = true;
    for (ProgressListener* listener = newestProgressListener; listener; listener = listener->previous_)
        shouldContinue &= listener->onProgress(label_, fractionDone);
    return shouldContinue;
}
