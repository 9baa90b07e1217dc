#include "sdai/store/Arena.h"

#include <sys/mman.h>

#include <algorithm>
#include <cstdint>
#include <new>
#include <utility>

namespace sdai {

namespace {
// A header model needs kilobytes and a large file hundreds of megabytes, so blocks grow with the arena.
constexpr std::size_t kSmallestBlock = std::size_t{16} << 10;
// Larger blocks would get huge pages. These saved time on an idle machine, but on a busy host of virtual machines,
// where clearing them is slow, reading 117 MB on one core took 1.2 s with them and 0.7 s without.
constexpr std::size_t kLargestBlock = std::size_t{2} << 20;

// Requests all pages of a large block at once. Requesting them one by one took a twentieth of the time to read a file
// on one core. Older systems refuse, and then supply each page when it is first used.
void fetchPages(char* block, std::size_t size) {
    constexpr std::size_t kPageSize = 4096;
    const std::size_t bytesBeforePage = -reinterpret_cast<std::uintptr_t>(block) & (kPageSize - 1);
    if (size == kLargestBlock)
        madvise(block + bytesBeforePage, (size - bytesBeforePage) & ~(kPageSize - 1), MADV_POPULATE_WRITE);
}
}    // namespace

Arena::Arena(Arena&& other) noexcept { swap(other); }

Arena& Arena::operator=(Arena&& other) noexcept {
    Arena taken(std::move(other));
    swap(taken);
    return *this;
}

Arena::~Arena() {
    for (char* block : blocks_) ::operator delete(block);
}

void Arena::swap(Arena& other) noexcept {
    std::swap(next_, other.next_);
    std::swap(end_, other.end_);
    std::swap(reserved_, other.reserved_);
    blocks_.swap(other.blocks_);
}

void* Arena::allocateBlock(std::size_t bytes) {
    std::size_t size = std::max(bytes, std::clamp(reserved_, kSmallestBlock, kLargestBlock));
    if (blocks_.size() == blocks_.capacity()) blocks_.reserve(2 * blocks_.size() + 4);    // push_back mustn't throw
    char* const block = static_cast<char*>(::operator new(size));
    blocks_.push_back(block);
    fetchPages(block, size);
    reserved_ += size;
    useFreeSpace(block + bytes, block + size);
    return block;
}

void Arena::absorb(Arena&& other) {
    blocks_.insert(blocks_.end(), other.blocks_.begin(), other.blocks_.end());
    other.blocks_.clear();
    reserved_ += std::exchange(other.reserved_, 0);
    useFreeSpace(std::exchange(other.next_, nullptr), std::exchange(other.end_, nullptr));
}

// Allocates from this free space from now on, unless the current block has more left.
void Arena::useFreeSpace(char* next, char* end) {
    if (end - next <= end_ - next_) return;
    next_ = next;
    end_ = end;
}

}    // namespace sdai
