#include "host/geometry/kernel/KernelGuard.h"

#include <gtest/gtest.h>

#include <csignal>
#include <stdexcept>

TEST(KernelGuard, TurnsWhateverHappensIntoAFailure) {
    struct Case { const char* name; Err err; std::function<Err()> work; };
    const Case cases[] = {
        {"success",             0, [] { return 0; }},
        {"a code",              7, [] { return 7; }},
        {"an exception",        1, []() -> Err { throw std::runtime_error("no"); }},
        {"something else",      1, []() -> Err { throw 5; }},
        {"a bad address",       1, [] { return std::raise(SIGSEGV); }},
        {"a division by zero",  1, [] { return std::raise(SIGFPE); }},
        {"one in another",      7, [] { return runGuarded(7, [] { return std::raise(SIGSEGV); }); }},
        {"success again",       0, [] { return 0; }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(runGuarded(1, c.work), c.err);
    }
}

TEST(KernelGuard, EndsSearchesWithoutEnd) {
    volatile bool goesOn = true;
    for (int round = 0; round < 2; ++round) EXPECT_EQ(runGuarded(1, [&] { while (goesOn) {} return 0; }, {.seconds = 1, .timeOver = 9}), 9);
}

TEST(KernelGuard, LeavesSignalsToTheirFormerHandlers) {
    static int heard = 0;
    const auto former = std::signal(SIGFPE, [](int) { ++heard; });
    EXPECT_EQ(runGuarded(1, [] { return std::raise(SIGFPE); }), 1);
    EXPECT_EQ(heard, 0);
    std::raise(SIGFPE);
    EXPECT_EQ(heard, 1);
    std::signal(SIGFPE, former);
}
