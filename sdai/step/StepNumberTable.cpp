#include "sdai/step/StepNumberTable.h"

#include <algorithm>

namespace sdai {
namespace {

// Calls visit(number, id) for every instance in the order of the file, until a call returns false.
template <class Visit>
bool forEachNumber(std::span<const ReadBatch> batches, Visit&& visit) {
    for (const ReadBatch& batch : batches) {
        for (std::uint32_t i = 0; i < batch.count; ++i) {
            if (!visit(batch.instances[i].stepId, batch.firstId + i)) return false;
        }
    }
    return true;
}

}    // namespace

StepNumberTable::StepNumberTable(std::span<const ReadBatch> batches) {
    std::uint32_t smallest = ~0u;
    std::size_t count = 0;
    forEachNumber(batches, [&](std::uint32_t number, std::uint32_t) {
        smallest = std::min(smallest, number);
        largest_ = std::max(largest_, number);
        return ++count;
    });
    if (count == 0 || fillPages(batches, smallest, count)) return;

    pages_.clear();
    ids_.clear();
    sorted_.reserve(count);
    forEachNumber(batches, [&](std::uint32_t number, std::uint32_t id) {
        sorted_.emplace_back(number, id);
        return true;
    });
    std::sort(sorted_.begin(), sorted_.end());
}

// Fills the pages. Returns false if they would take too much memory for the number of instances.
bool StepNumberTable::fillPages(std::span<const ReadBatch> batches, std::uint32_t smallest, std::size_t count) {
    const std::size_t maxIds = 8 * count + 4 * kPageSize;
    firstPage_ = smallest >> kPageBits;
    const std::size_t pageCount = (largest_ >> kPageBits) - firstPage_ + 1;
    if (pageCount > maxIds) return false;
    pages_.assign(pageCount, 0);
    ids_.reserve(std::min<std::size_t>(maxIds, largest_ - smallest + 2 * kPageSize + 1));
    ids_.assign(kPageSize, 0);
    return forEachNumber(batches, [&](std::uint32_t number, std::uint32_t id) {
        std::uint32_t& page = pages_[(number >> kPageBits) - firstPage_];
        if (page == 0) {
            if (ids_.size() > maxIds) return false;
            page = static_cast<std::uint32_t>(ids_.size());
            ids_.resize(ids_.size() + kPageSize);
        }
        std::uint32_t& entry = ids_[page + number % kPageSize];
        if (entry == 0) entry = id;
        return true;
    });
}

std::uint32_t StepNumberTable::search(std::uint32_t number) const {
    const auto found = std::lower_bound(sorted_.begin(), sorted_.end(), std::pair{number, 0u});
    return found != sorted_.end() && found->first == number ? found->second : 0;
}

}    // namespace sdai
