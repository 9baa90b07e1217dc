#include "host/base/Progress.h"

#include <algorithm>

namespace {
ProgressListener* listener = nullptr;
}

ProgressListener::ProgressListener() : previous_(listener) { listener = this; }
ProgressListener::~ProgressListener() { listener = previous_; }

bool ProgressNotifier::setPosition(int position) {
    position_ = std::clamp(position, low_, std::max(low_, high_));
    if (!listener) return true;
    return listener->onProgress(label_, high_ > low_ ? double(position_ - low_) / (high_ - low_) : 0);
}
