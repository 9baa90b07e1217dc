#include "sdai/Arena.h"

#include <algorithm>
#include <utility>

#include "sdai/LargePages.h"

namespace sdai {

namespace {
// A header model needs a few hundred bytes and a large file hundreds of megabytes, so blocks grow with the arena.
constexpr std::size_t kSmallestBlock = std::size_t{16} << 10;
constexpr std::size_t kLargestBlock = 4 * kLargePage;
}  // namespace

Arena::Arena(Arena&& other) noexcept { swap(other); }

Arena& Arena::operator=(Arena&& other) noexcept {
    Arena taken(std::move(other));
    swap(taken);
    return *this;
}

Arena::~Arena() {
    for (const Block& block : blocks_) LargePageAllocator<char>().deallocate(block.memory, block.size);
}

void Arena::swap(Arena& other) noexcept {
    std::swap(next_, other.next_);
    std::swap(end_, other.end_);
    std::swap(reserved_, other.reserved_);
    blocks_.swap(other.blocks_);
}

void* Arena::allocateBlock(std::size_t bytes) {
    std::size_t size = std::max(bytes, std::clamp(reserved_, kSmallestBlock, kLargestBlock));
    if (size >= kLargePage / 2) size = (size + kLargePage - 1) & ~(kLargePage - 1);
    if (blocks_.size() == blocks_.capacity()) blocks_.reserve(2 * blocks_.size() + 4);    // a block must not get lost
    char* const block = LargePageAllocator<char>().allocate(size);
    blocks_.push_back({block, size});
    reserved_ += size;
    useRest(block + bytes, block + size);
    return block;
}

void Arena::absorb(Arena&& other) {
    blocks_.insert(blocks_.end(), other.blocks_.begin(), other.blocks_.end());
    other.blocks_.clear();
    reserved_ += std::exchange(other.reserved_, 0);
    useRest(std::exchange(other.next_, nullptr), std::exchange(other.end_, nullptr));
}

// Allocation goes on in whichever block has more room left.
void Arena::useRest(char* next, char* end) {
    if (end - next <= end_ - next_) return;
    next_ = next;
    end_ = end;
}

}  // namespace sdai
