/*
 * Runs work so that a C++ exception or one of four signals raised in it comes back as the caller's
 * failure code. The outermost call on a thread installs the handlers and their stack. A nested
 * call finds wayOut set, so it only moves the jump target to itself and puts the outer one back
 * when it ends.
 */
#include "host/shapes/KernelGuard.h"

#include <csetjmp>
#include <csignal>
#include <iterator>
#include <memory>
#include <optional>

#include "host/base/Diagnostics.h"

namespace {

constexpr int kSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL};

// Null while this thread runs no guarded work, and then the handler must not jump.
thread_local sigjmp_buf* wayOut = nullptr;
struct sigaction formerActions[std::size(kSignals)];

void onSignal(int signal) {
    if (wayOut) siglongjmp(*wayOut, signal);
    // Another thread's: it happens again at once, and then goes where it would have gone.
    for (std::size_t i = 0; i < std::size(kSignals); ++i)
        if (kSignals[i] == signal) sigaction(signal, &formerActions[i], nullptr);
}

// Catches signals while it lives. A stack of its own lets it hear even of a stack that is full.
class SignalScope {
public:
    SignalScope() {
        const stack_t own{stack_.get(), 0, kStackSize};
        sigaltstack(&own, &formerStack_);
        struct sigaction action {};
        action.sa_handler = onSignal;
        action.sa_flags = SA_ONSTACK;
        for (std::size_t i = 0; i < std::size(kSignals); ++i) sigaction(kSignals[i], &action, &formerActions[i]);
    }
    ~SignalScope() {
        for (std::size_t i = 0; i < std::size(kSignals); ++i) sigaction(kSignals[i], &formerActions[i], nullptr);
        sigaltstack(&formerStack_, nullptr);
    }
    SignalScope(const SignalScope&) = delete;

private:
    static constexpr std::size_t kStackSize = 64 * 1024;
    const std::unique_ptr<char[]> stack_ = std::make_unique_for_overwrite<char[]>(kStackSize);
    stack_t formerStack_{};
};

Err runAndCatch(Err failure, const std::function<Err()>& work) {
    try {
        return work();
    } catch (...) {
        return failure;
    }
}

}  // namespace

Err runGuarded(Err failure, const std::function<Err()>& work) {
    sigjmp_buf* const outer = wayOut;
    std::optional<SignalScope> scope;
    if (!outer) scope.emplace();
    sigjmp_buf here;
    // Gives 0 when the place is set, and the signal's number when the handler jumps back. The 1
    // keeps the signal mask as well: without it the caught signal would stay blocked after the
    // jump.
    if (const int signal = sigsetjmp(here, 1)) {
        wayOut = outer;
        dbgWarn(DbgSeverity::Serious, "The solid kernel raised signal %d.", signal);
        return failure;
    }
    wayOut = &here;
    const Err err = runAndCatch(failure, work);
    wayOut = outer;
    return err;
}
