// Distributes work over several cores. All threads end before runParallel returns, because the library may be unloaded
// afterwards.
#pragma once

#include <cstddef>
#include <functional>

namespace sdai {

// Returns how many cores this process may use, or the value of the environment variable QUORBIN_THREADS, if that is
// set. The result is from 1 to 64.
int usableThreads();
// Returns how many threads pay off for a file of this size. Once a program has started a thread, allocations and
// reference counts have to be thread-safe from then on, which costs more than threads save with small files.
int usableThreads(std::size_t megabytes);

// Calls work(thread, index) once for every index below `count`, in any order. `thread` is below `threads` and
// identifies the calling thread, which can use it to select buffers of its own. An exception ends the work and is
// rethrown here.
void runParallel(int threads, std::size_t count, const std::function<void(int thread, std::size_t index)>& work);

}    // namespace sdai
