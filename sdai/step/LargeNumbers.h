// Replaces instance numbers beyond 32 bits, which some databases write. If a file turns out to contain any, it is read
// again, and each large number is replaced by a free one. Only one thread does this, so that the result is always the
// same.
//
//   LargeNumbers largeNumbers;
//   ReadData data = readStepData(file, begin, schema, options, largeNumbers);
//   if (largeNumbers.wereFound()) largeNumbers.startReplacing(data, schema), data = readStepData(…);
#pragma once

#include <atomic>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "sdai/files/ReadData.h"

namespace sdai {

class LargeNumbers {
public:
    bool wereFound() const { return wereFound_; }
    // From now on, `replace` assigns numbers that no instance in the data has or refers to.
    void startReplacing(const ReadData& data, const Schema& schema);
    // Returns false if no number is free. Before `startReplacing`, the number is always 0.
    bool replace(std::uint64_t largeNumber, std::uint32_t& number);

private:
    std::atomic<bool> wereFound_ = false;
    bool isReplacing_ = false;
    std::vector<std::uint32_t> usedNumbers_;    // sorted
    std::unordered_map<std::uint64_t, std::uint32_t> replacements_;
    // Counts down, because most files count up, and starts below 2^31, because callers get instance numbers as signed
    // integers.
    std::uint32_t lastReplacement_ = 0x8000'0000;
};

}    // namespace sdai
