// The edges of a flat solid: which loops run along each of them, and which way. For host/geometry itself.
#pragma once

#include <algorithm>

#include "host/geometry/booleans/FlatSolid.h"

// One side of a loop, under the numbers of its two ends.
struct FlatEdgeUse {
    int low, high;
    int place;         // of its first corner, in the corners of the solid
    bool isForward;    // from the low number to the high one
    int face;
};

class FlatEdges {
public:
    // Forgets the solid before. It holds until the solid is changed.
    void collect(const FlatSolid& solid);

    std::span<const FlatEdgeUse> getUses() const { return uses_; }

    // Calls `f` with the uses of each edge.
    template <class Function>
    void forEach(const Function& f) const {
        for (std::size_t i = 0, end; i < uses_.size(); i = end) {
            for (end = i + 1; end < uses_.size() && uses_[end].low == uses_[i].low && uses_[end].high == uses_[i].high;) ++end;
            f(std::span<const FlatEdgeUse>(uses_.data() + i, end - i));
        }
    }

    // Whether as many loops run one way as the other.
    static bool isBalanced(std::span<const FlatEdgeUse> edge) {
        return 2 * std::count_if(edge.begin(), edge.end(), [](const FlatEdgeUse& use) { return use.isForward; }) == std::ssize(edge);
    }
    bool areClosed() const;

private:
    std::vector<FlatEdgeUse> uses_;
};
