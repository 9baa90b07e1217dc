#include "sdai/LargePages.h"

#include <sys/mman.h>

#include <cstdint>

namespace sdai {

namespace {
std::size_t wholePages(std::size_t bytes) { return (bytes + kLargePage - 1) & ~(kLargePage - 1); }
}  // namespace

void* takeLargePages(std::size_t bytes) {
    const std::size_t size = wholePages(bytes);
    if (size < bytes) throw std::bad_alloc();
    // The system aligns to small pages, so we ask for one large page more and give back what sticks out.
    void* const mapped = mmap(nullptr, size + kLargePage, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (mapped == MAP_FAILED) throw std::bad_alloc();
    char* const begin = static_cast<char*>(mapped);
    const std::size_t before = -reinterpret_cast<std::uintptr_t>(begin) & (kLargePage - 1);
    if (before) munmap(begin, before);
    munmap(begin + before + size, kLargePage - before);
    madvise(begin + before, size, MADV_HUGEPAGE);    // a wish: without large pages it works all the same
    return begin + before;
}

void returnLargePages(void* pages, std::size_t bytes) { munmap(pages, wholePages(bytes)); }

}  // namespace sdai
