// Answers the requests to the solid-kernel program.
#pragma once

#include <span>

#include "host/geometry/solids/Solids.h"

// Carries out the boolean operation that KernelBoolean.cpp requested, and writes the resulting solid to `answer`. Fails
// if the kernel does, or if the result can't be right. The kernel may also throw, crash or run forever.
Err answerKernelRequest(std::span<const char> request, std::vector<char>& answer);
