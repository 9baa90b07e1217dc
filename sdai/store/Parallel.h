// Work on all cores inside one call. Nothing of it outlives the call: the library may be unloaded afterwards.
#pragma once

#include <cstddef>
#include <functional>

namespace sdai {

// As many as the machine has for us, unless the environment says otherwise with QUORBIN_THREADS.
int usableThreads();
// As many of them as pay for so many megabytes of a file. A program that has ever started one locks memory and counts
// references for several from then on, and that costs more than they save with small files.
int usableThreads(std::size_t megabytes);

// Calls work(thread, index) for every index below `count`, each once, in no order. `thread` is below `threads` and
// belongs to one thread, so that it can pick buffers of its own. An exception ends the work and comes out here.
void runParallel(int threads, std::size_t count, const std::function<void(int thread, std::size_t index)>& work);

}    // namespace sdai
