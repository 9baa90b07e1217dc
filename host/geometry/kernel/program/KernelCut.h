// Answers the requests to the solid-kernel program.
#pragma once

#include <span>

#include "host/geometry/solids/Solids.h"

// Makes the cut that KernelBoolean.cpp requested, and writes the resulting solid. Fails, throws, crashes or runs
// forever if the kernel does.
Err answerKernelRequest(std::span<const char> request, std::vector<char>& answer);
