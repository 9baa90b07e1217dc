// What the program of the solid kernel does when it is asked.
#pragma once

#include <span>

#include "host/geometry/solids/Solids.h"

// Takes a request of KernelBoolean.cpp, and gives the solid that comes out. Fails, throws, crashes or goes on for ever
// when the kernel does.
Err answerKernelRequest(std::span<const char> request, std::vector<char>& answer);
