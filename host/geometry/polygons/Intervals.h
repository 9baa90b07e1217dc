// An index that quickly finds the intervals that may contain a value.
//
//   const Intervals intervals(ranges);
//   intervals.forEachNear(3.5, [&](int i) { … });
#pragma once

#include <algorithm>
#include <bit>
#include <span>
#include <utility>
#include <vector>

class Intervals {
public:
    using Range = std::pair<double, double>;    // low and high

    explicit Intervals(std::span<const Range> ranges) {
        if (ranges.empty()) return;
        low_ = ranges[0].first;
        double high = ranges[0].second;
        for (const Range& range : ranges) low_ = std::min(low_, range.first), high = std::max(high, range.second);
        numCells_ = ranges.size() < 64 ? 1 : std::bit_ceil(ranges.size());
        cellsPerUnit_ = high > low_ ? static_cast<double>(numCells_) / (high - low_) : 0;
        // Each cell is a leaf of a tree. A long interval is kept at the few nodes that together cover it.
        nodes_.resize(2 * numCells_);
        for (std::size_t i = 0; i < ranges.size(); ++i)
            for (std::size_t from = findLeaf(ranges[i].first), end = findLeaf(ranges[i].second) + 1; from < end;
                 from /= 2, end /= 2) {
                if (from % 2 == 1) nodes_[from++].push_back(static_cast<int>(i));
                if (end % 2 == 1) nodes_[--end].push_back(static_cast<int>(i));
            }
    }

    // Calls `action` with the index of each interval that contains the value, and perhaps of some others, in no
    // particular order.
    template <class Action>
    void forEachNear(double value, const Action& action) const {
        if (nodes_.empty()) return;
        for (std::size_t node = findLeaf(value); node > 0; node /= 2)
            for (const int i : nodes_[node]) action(i);
    }

private:
    std::size_t findLeaf(double value) const {
        return numCells_ + static_cast<std::size_t>(
                               std::clamp((value - low_) * cellsPerUnit_, 0., static_cast<double>(numCells_ - 1)));
    }

    double low_ = 0, cellsPerUnit_ = 0;
    std::size_t numCells_ = 0;
    std::vector<std::vector<int>> nodes_;
};
