// Finds some of many boxes without a look at all of them. Boxes that follow each other should lie side by side, as the
// faces of a solid mostly do.
//
//   const BoxTree tree(boxes);
//   tree.forEachWhere([&](const BBox& box) { return isNearPlane(box, plane); }, [&](int i) { … });    // in their order
#pragma once

#include <bit>
#include <span>
#include <vector>

#include "host/geometry/curves/BBox.h"

class BoxTree {
public:
    explicit BoxTree(std::span<const BBox> boxes) : numLeaves_(std::bit_ceil(boxes.size())), nodes_(2 * numLeaves_) {
        std::copy(boxes.begin(), boxes.end(), nodes_.begin() + static_cast<std::ptrdiff_t>(numLeaves_));
        for (std::size_t i = numLeaves_ - 1; i > 0; --i)
            for (const std::size_t half : {2 * i, 2 * i + 1}) nodes_[i].add(nodes_[half]);
    }

    const BBox& operator[](int i) const { return nodes_[numLeaves_ + static_cast<std::size_t>(i)]; }

    // What holds for a box has to hold for whatever is around it.
    template <class Holds, class See>
    void forEachWhere(const Holds& holds, const See& see) const {
        visit(1, holds, see);
    }

private:
    template <class Holds, class See>
    void visit(std::size_t i, const Holds& holds, const See& see) const {
        if (nodes_[i].isEmpty() || !holds(nodes_[i])) return;
        if (i >= numLeaves_) return see(static_cast<int>(i - numLeaves_));
        visit(2 * i, holds, see), visit(2 * i + 1, holds, see);
    }

    std::size_t numLeaves_;
    std::vector<BBox> nodes_;    // each is followed by its halves, at 2 i and 2 i + 1
};
