// Memory that is handed out by moving a pointer and given back all at once, when its model goes.
// Readers fill one arena a thread and the model takes them over.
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

    // Aligned to 8 bytes, not cleared. Throws std::bad_alloc.
    void* allocate(std::size_t bytes) {
        bytes = (bytes + 7) & ~std::size_t{7};
        if (bytes > static_cast<std::size_t>(end_ - next_)) return allocateBlock(bytes);
        char* memory = next_;
        next_ += bytes;
        return memory;
    }

    // Takes over what `other` has handed out; addresses stay valid.
    void absorb(Arena&& other);

    // More than is in use: blocks are taken in advance, and what nobody touched of them costs nothing yet.
    std::size_t bytesReserved() const { return reserved_; }

private:
    void* allocateBlock(std::size_t bytes);
    void useRest(char* next, char* end);
    void swap(Arena& other) noexcept;

    char* next_ = nullptr;
    char* end_ = nullptr;
    std::vector<char*> blocks_;
    std::size_t reserved_ = 0;
};

}    // namespace sdai
