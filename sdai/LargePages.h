// Memory in pages of two megabytes, where the system has them.
//
// The first touch of an ordinary page costs more than filling it: 256 MB took 200 ms that way on one core and 100 ms
// on eight, against 25 ms with large pages. Meant for what a file of hundreds of megabytes fills.
#pragma once

#include <cstddef>
#include <new>

namespace sdai {

inline constexpr std::size_t kLargePage = std::size_t{2} << 20;

// Rounded up to whole pages and cleared. Pages that nobody touches cost nothing. Throws std::bad_alloc.
void* takeLargePages(std::size_t bytes);
void returnLargePages(void* pages, std::size_t bytes);

// For vectors that grow large. Small ones come from the heap as usual.
template <class T>
struct LargePageAllocator {
    using value_type = T;

    LargePageAllocator() = default;
    template <class Other>
    LargePageAllocator(const LargePageAllocator<Other>&) {}

    T* allocate(std::size_t count) {
        if (count > std::size_t{1} << 47) throw std::bad_alloc();
        const std::size_t bytes = count * sizeof(T);
        return static_cast<T*>(bytes < kLargePage ? ::operator new(bytes) : takeLargePages(bytes));
    }
    void deallocate(T* memory, std::size_t count) {
        const std::size_t bytes = count * sizeof(T);
        bytes < kLargePage ? ::operator delete(memory) : returnLargePages(memory, bytes);
    }
    friend bool operator==(LargePageAllocator, LargePageAllocator) { return true; }
};

}  // namespace sdai
