#include "sdai/store/Parallel.h"

#include <sched.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <exception>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

namespace sdai {

// Counts the processors that this process may use. More threads would only cost memory.
static int countProcessors() {
    cpu_set_t allowed;
    return sched_getaffinity(0, sizeof allowed, &allowed) ? static_cast<int>(std::thread::hardware_concurrency())
                                                          : CPU_COUNT(&allowed);
}

int usableThreads() {
    constexpr int kMaxThreads = 64;
    const char* const wanted = std::getenv("QUORBIN_THREADS");
    const int threads = wanted ? std::atoi(wanted) : countProcessors();
    return std::clamp(threads, 1, kMaxThreads);
}

int usableThreads(std::size_t megabytes) {
    constexpr std::size_t kMegabytesPerThread = 12;
    return static_cast<int>(std::clamp<std::size_t>(megabytes / kMegabytesPerThread, 1, usableThreads()));
}

void runParallel(int threads, std::size_t count, const std::function<void(int thread, std::size_t index)>& work) {
    std::atomic<std::size_t> next = 0;
    std::mutex mutex;
    std::exception_ptr failure;
    const auto run = [&](int thread) {
        try {
            for (std::size_t index; (index = next++) < count;) work(thread, index);
        } catch (...) {
            next = count;
            const std::lock_guard lock(mutex);
            if (!failure) failure = std::current_exception();
        }
    };

    std::vector<std::jthread> others;
    for (int thread = 1; thread < threads && static_cast<std::size_t>(thread) < count; ++thread) {
        try {
            others.emplace_back(run, thread);
        } catch (const std::system_error&) {
            break;    // no more threads available; the others do the work
        }
    }
    run(0);
    others.clear();    // waits for them
    if (failure) std::rethrow_exception(failure);
}

}    // namespace sdai
