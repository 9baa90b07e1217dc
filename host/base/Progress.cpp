#include "host/base/Progress.h"

#include <algorithm>

namespace {
ProgressListener* listener = nullptr;
}

ProgressListener::ProgressListener() : previous_(listener) { listener = this; }
ProgressListener::~ProgressListener() { listener = previous_; }

bool ProgressNotifier::setPosition(int position) {
    position_ = std::clamp(position, low_, std::max(low_, high_));
    const double done = high_ > low_ ? double(position_ - low_) / (high_ - low_) : 0;
    bool goesOn = true;
    for (ProgressListener* asked = listener; asked; asked = asked->previous_) goesOn &= asked->onProgress(label_, done);
    return goesOn;
}
