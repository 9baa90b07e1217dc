// The solid kernel may crash, or search without end, and must not take the building down with it. So it lives in a program
// of its own, `solid-kernel`, beside this library. That is started at the first cut that needs it, kept for the next ones, and
// ends with this process, however this one ends.
#pragma once

#include <chrono>
#include <span>
#include <vector>

enum class KernelOutcome : int { Done, Failed, TookTooLong };

// What goes before the bytes of a request and of its answer.
struct KernelRequestHead {
    std::size_t size;
    std::chrono::microseconds limit;    // of computing
};
struct KernelAnswerHead {
    std::size_t size;
    KernelOutcome outcome;
    int signal;                         // that ended it, or 0
    std::chrono::microseconds spent;
};

struct KernelAnswer {
    KernelAnswerHead head;
    std::vector<char> bytes;
};

// From any thread: each has a kernel of its own. No answer is like any other failure.
KernelAnswer askKernel(std::span<const char> request, std::chrono::microseconds limit);
