#include "host/geometry/kernel/KernelGuard.h"

#include <dlfcn.h>
#include <sys/time.h>
#include <ucontext.h>

#include <algorithm>
#include <array>
#include <csetjmp>
#include <csignal>
#include <iterator>
#include <memory>
#include <optional>
#include <string_view>

#include "host/base/Diagnostics.h"

namespace {

constexpr int kSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL};

thread_local sigjmp_buf* wayOut = nullptr;
struct sigaction formerActions[std::size(kSignals)];

void onSignal(int signal) {
    if (wayOut) siglongjmp(*wayOut, signal);
    // Another thread's: it happens again at once, and then goes where it would have gone.
    for (std::size_t i = 0; i < std::size(kSignals); ++i)
        if (kSignals[i] == signal) sigaction(signal, &formerActions[i], nullptr);
}

const void* getInterruptedPlace(const void* context) {
    const mcontext_t& machine = static_cast<const ucontext_t*>(context)->uc_mcontext;
#if defined(__x86_64__)
    return reinterpret_cast<const void*>(machine.gregs[REG_RIP]);
#elif defined(__aarch64__)
    return reinterpret_cast<const void*>(machine.pc);
#else
    return nullptr;
#endif
}

// Whoever is taken out of the allocator leaves it broken. Everything else can be left where it is.
bool isInRuntime(const void* place) {
    Dl_info library;
    if (!place || !dladdr(place, &library) || !library.dli_fname) return true;
    const std::string_view name = library.dli_fname;
    return std::ranges::any_of(std::array{"libc.so", "libasan", "ld-linux"}, [&](const char* part) { return name.find(part) != name.npos; });
}

// It comes again and again once the time is over.
void onTimeOver(int signal, siginfo_t*, void* context) {
    if (wayOut && !isInRuntime(getInterruptedPlace(context))) siglongjmp(*wayOut, signal);
}

// Catches signals while it lives. A stack of its own lets it hear even of a stack that is full.
class SignalScope {
public:
    explicit SignalScope(int seconds) {
        const stack_t own{stack_.get(), 0, kStackSize};
        sigaltstack(&own, &formerStack_);
        struct sigaction action {};
        action.sa_handler = onSignal;
        action.sa_flags = SA_ONSTACK;
        for (std::size_t i = 0; i < std::size(kSignals); ++i) sigaction(kSignals[i], &action, &formerActions[i]);

        struct sigaction stop {};
        stop.sa_sigaction = onTimeOver;
        stop.sa_flags = SA_ONSTACK | SA_SIGINFO | SA_RESTART;
        sigaction(SIGVTALRM, &stop, &formerStop_);
        const itimerval clock{{0, 20'000}, {seconds, 0}};
        setitimer(ITIMER_VIRTUAL, &clock, &formerClock_);
    }
    ~SignalScope() {
        setitimer(ITIMER_VIRTUAL, &formerClock_, nullptr);
        sigaction(SIGVTALRM, &formerStop_, nullptr);
        for (std::size_t i = 0; i < std::size(kSignals); ++i) sigaction(kSignals[i], &formerActions[i], nullptr);
        sigaltstack(&formerStack_, nullptr);
    }
    SignalScope(const SignalScope&) = delete;

private:
    static constexpr std::size_t kStackSize = 64 * 1024;
    const std::unique_ptr<char[]> stack_ = std::make_unique_for_overwrite<char[]>(kStackSize);
    stack_t formerStack_{};
    struct sigaction formerStop_ {};
    itimerval formerClock_{};
};

Err runAndCatch(Err failure, const std::function<Err()>& work) {
    try {
        return work();
    } catch (...) {
        return failure;
    }
}

}  // namespace

Err runGuarded(Err failure, const std::function<Err()>& work, const GuardedTime& time) {
    sigjmp_buf* const outer = wayOut;
    std::optional<SignalScope> scope;
    if (!outer) scope.emplace(time.seconds);
    sigjmp_buf here;
    if (const int signal = sigsetjmp(here, 1)) {
        wayOut = outer;
        dbgWarn(DbgSeverity::Serious, "The solid kernel raised signal %d.", signal);
        return signal == SIGVTALRM ? time.timeOver : failure;
    }
    wayOut = &here;
    const Err err = runAndCatch(failure, work);
    wayOut = outer;
    return err;
}
