// A tree that finds boxes by a condition, without testing all of them. It works best if consecutive boxes are close to
// each other, as the faces of a solid mostly are.
//
//   const BoxTree tree(boxes);
//   tree.forEachWhere([&](const BBox& box) { return isNearPlane(box, plane); }, [&](int i) { … });    // in ascending order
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
            for (const std::size_t child : {2 * i, 2 * i + 1}) nodes_[i].add(nodes_[child]);
    }

    const BBox& operator[](int i) const { return nodes_[numLeaves_ + static_cast<std::size_t>(i)]; }

    // Calls `action` with the index of each box for which the condition holds, except for empty boxes. A condition that
    // holds for a box must also hold for any box around it.
    template <class Condition, class Action>
    void forEachWhere(const Condition& condition, const Action& action) const {
        visit(1, condition, action);
    }

private:
    template <class Condition, class Action>
    void visit(std::size_t i, const Condition& condition, const Action& action) const {
        if (nodes_[i].isEmpty() || !condition(nodes_[i])) return;
        if (i >= numLeaves_) return action(static_cast<int>(i - numLeaves_));
        visit(2 * i, condition, action), visit(2 * i + 1, condition, action);
    }

    std::size_t numLeaves_;
    std::vector<BBox> nodes_;    // the children of i are 2 i and 2 i + 1
};
