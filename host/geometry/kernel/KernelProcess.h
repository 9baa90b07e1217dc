// The solid kernel may crash, or search without end, and must not take the building down with it. So it lives in
// a program of its own, `solid-kernel`, beside this library. That is started at the first cut that needs it,
// kept for the next ones, and ends with this process, however this one ends. It makes as many cuts at a time as
// there are processors.
#pragma once

#include <chrono>
#include <memory>
#include <span>
#include <vector>

enum class KernelOutcome : int { Done, Failed, TookTooLong };

// What goes before the bytes of a request and of its answer. A request without bytes asks for the answers
// to all before it.
struct KernelRequestHead {
    std::size_t size;
    std::chrono::microseconds limit;    // of computing
};
struct KernelAnswerHead {
    std::size_t size;
    KernelOutcome outcome;
    int signal;    // that ended it, or 0
    std::chrono::microseconds spent;
};

struct KernelAnswer {
    KernelAnswerHead head;
    std::vector<char> bytes;
};

// From any thread: each has a kernel of its own. No answer is like any other failure.
KernelAnswer askKernel(std::span<const char> request, std::chrono::microseconds limit);

// Cuts that are made side by side, while this process does something else.
//
//   KernelQuestions questions;
//   for (…) questions.ask(request, limit);
//   for (const KernelAnswer& answer : questions.takeAnswers()) …
class KernelQuestions {
public:
    KernelQuestions();
    ~KernelQuestions();

    // False when there is no kernel that takes it.
    bool ask(std::span<const char> request, std::chrono::microseconds limit);
    // To whatever was asked since the last time, in that order; none when the kernel has been lost.
    std::vector<KernelAnswer> takeAnswers();

private:
    std::unique_ptr<class KernelProcess> kernel_;
    std::size_t numAsked_ = 0;
};
