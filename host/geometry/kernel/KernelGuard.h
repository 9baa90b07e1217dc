// The solid kernel throws, and on hostile shapes it may raise a signal or fall into a search without end. None of this
// may take the building down with it. For host/geometry itself.
#pragma once

#include <functional>

#include "host/base/ItfGenericError.h"

// Does the work and returns its result, or `failure` when it throws or raises a signal. What it holds then stays
// allocated: a piece of memory is the price of the document.
// After so many seconds of computing it ends with `timeOver`.
struct GuardedTime {
    int seconds = 10;
    Err timeOver = 1;
};
Err runGuarded(Err failure, const std::function<Err()>& work, const GuardedTime& time = {});
