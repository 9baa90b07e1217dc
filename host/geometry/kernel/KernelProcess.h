// Runs the solid kernel in a separate program, `solid-kernel`, beside this library. The kernel may crash or search
// forever, and must not take the application down with it. The first cut that needs the program starts it. It is kept
// for later cuts, makes as many at a time as there are processors, and ends with this process, however that ends.
#pragma once

#include <chrono>
#include <memory>
#include <span>
#include <vector>

enum class KernelOutcome : int { Done, Failed, TookTooLong };

// Requests and answers begin with one of these heads, followed by their bytes. An empty request asks for all answers
// that are due.
struct KernelRequestHead {
    std::size_t size;
    std::chrono::microseconds limit;    // of computing time
};
struct KernelAnswerHead {
    std::size_t size;
    KernelOutcome outcome;
    int signal;    // the signal that ended the cut; 0 if there was none, or if time ran out
    std::chrono::microseconds spent;
};

struct KernelAnswer {
    KernelAnswerHead head;
    std::vector<char> bytes;
};

// Makes one cut, from any thread. Without an answer, the outcome is Failed.
KernelAnswer cutInKernel(std::span<const char> request, std::chrono::microseconds limit);

// Requests cuts that are made in parallel, while this process does something else.
//
//   KernelRequests requests;
//   for (…) requests.send(request, limit);
//   for (const KernelAnswer& answer : requests.receiveAnswers()) …
class KernelRequests {
public:
    KernelRequests();
    ~KernelRequests();

    // Returns false if no kernel accepts the request.
    bool send(std::span<const char> request, std::chrono::microseconds limit);
    // Waits for the answers to all requests since the last call, in order. Returns none if the kernel was lost.
    std::vector<KernelAnswer> receiveAnswers();

private:
    std::unique_ptr<class KernelProcess> kernel_;
    std::size_t numUnanswered_ = 0;
};
