// Which instance of a STEP file has which number.
#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "sdai/step/StepPieces.h"

namespace sdai {

class StepNumberTable {
public:
    // The batches have their ids. Where a number is used twice, the first instance has it.
    explicit StepNumberTable(std::span<const ReadBatch> batches);

    // 0 when no instance has the number.
    std::uint32_t idOf(std::uint32_t number) const {
        const std::uint32_t page = (number >> kPageBits) - firstPage_;
        if (page < pages_.size()) return slots_[pages_[page] + number % kPage];
        return sorted_.empty() ? 0 : search(number);
    }

    std::uint32_t largest() const { return largest_; }

private:
    static constexpr int kPageBits = 10;
    static constexpr std::uint32_t kPage = 1u << kPageBits;

    bool fillPages(std::span<const ReadBatch> batches, std::uint32_t smallest, std::size_t count);
    std::uint32_t search(std::uint32_t number) const;

    // Numbers mostly follow one another, from wherever they like, so a page for each thousand of them costs little.
    std::uint32_t firstPage_ = 0;
    std::vector<std::uint32_t> pages_;    // where each begins in the slots; 0 is a page that stays empty
    std::vector<std::uint32_t> slots_;
    // Where they are strewn over all numbers: numbers and ids in ascending order.
    std::vector<std::pair<std::uint32_t, std::uint32_t>> sorted_;
    std::uint32_t largest_ = 0;
};

}    // namespace sdai
