// Allocates memory by advancing a pointer, and frees all of it at once. Models keep their instances in arenas. Readers
// fill several of these in parallel, and the model takes over their memory.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace sdai {

class Arena {
public:
    Arena() = default;
    Arena(Arena&& other) noexcept;
    Arena& operator=(Arena&& other) noexcept;
    ~Arena();

    // Returns uninitialised memory, aligned to 8 bytes. Throws std::bad_alloc.
    void* allocate(std::size_t bytes) {
        bytes = (bytes + 7) & ~std::size_t{7};
        if (bytes > static_cast<std::size_t>(end_ - next_)) return allocateBlock(bytes);
        char* memory = next_;
        next_ += bytes;
        return memory;
    }

    // Takes over the memory of `other`. Addresses stay valid.
    void absorb(Arena&& other);

private:
    void* allocateBlock(std::size_t bytes);
    void useFreeSpace(char* next, char* end);
    void swap(Arena& other) noexcept;

    char* next_ = nullptr;
    char* end_ = nullptr;
    std::vector<char*> blocks_;
    std::size_t reserved_ = 0;    // size of all blocks
};

}    // namespace sdai
