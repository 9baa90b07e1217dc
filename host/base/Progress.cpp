#include "host/base/Progress.h"

#include <algorithm>

namespace {
ProgressListener* innermost = nullptr;
}

ProgressListener::ProgressListener() : previous_(innermost) { innermost = this; }
ProgressListener::~ProgressListener() { innermost = previous_; }

bool ProgressNotifier::setPosition(int position) {
    position_ = std::clamp(position, low_, std::max(low_, high_));
    const double done = high_ > low_ ? double(position_ - low_) / (high_ - low_) : 0;
    bool goesOn = true;
    for (ProgressListener* asked = innermost; asked; asked = asked->previous_)
        goesOn &= asked->onProgress(label_, done);
    return goesOn;
}
