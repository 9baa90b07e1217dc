// Finds the ids of instances by their numbers in the file.
#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "sdai/step/StepDataReader.h"

namespace sdai {

class StepNumberTable {
public:
    // The `firstId` of each batch must be set. If a number is used twice, the first instance is found.
    explicit StepNumberTable(std::span<const ReadBatch> batches);

    // Returns 0 if no instance has the number.
    std::uint32_t idOf(std::uint32_t number) const {
        const std::uint32_t page = (number >> kPageBits) - firstPage_;
        if (page < pages_.size()) return ids_[pages_[page] + number % kPageSize];
        return sorted_.empty() ? 0 : search(number);
    }

    std::uint32_t largest() const { return largest_; }

private:
    static constexpr int kPageBits = 10;
    static constexpr std::uint32_t kPageSize = 1u << kPageBits;

    bool fillPages(std::span<const ReadBatch> batches, std::uint32_t smallest, std::size_t count);
    std::uint32_t search(std::uint32_t number) const;

    // The numbers of a file's entities can start anywhere, but mostly continue without gaps, so a page per thousand
    // numbers takes little memory.
    std::uint32_t firstPage_ = 0;
    std::vector<std::uint32_t> pages_;    // start of each page in ids_; 0: no numbers there
    std::vector<std::uint32_t> ids_;      // by number, page after page; 0: no instance
    // Sorted pairs of number and id, used if the numbers are widely scattered.
    std::vector<std::pair<std::uint32_t, std::uint32_t>> sorted_;
    std::uint32_t largest_ = 0;
};

}    // namespace sdai
