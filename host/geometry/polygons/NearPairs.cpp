#include "host/geometry/polygons/NearPairs.h"

#include <algorithm>
#include <numeric>

// Sweeps along the longest side of the common box, and compares only boxes that overlap in that direction.
void forEachNearPair(std::span<const BBox> boxes, double tolerance, const std::function<void(int, int)>& action) {
    BBox commonBox;
    for (const BBox& box : boxes) commonBox.add(box);
    int axis = 0;
    for (const int i : {1, 2})
        if (commonBox.max[i] - commonBox.min[i] > commonBox.max[axis] - commonBox.min[axis]) axis = i;

    std::vector<int> order(boxes.size()), overlapping;
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](int i) { return boxes[i].min[axis]; });
    for (const int i : order) {
        std::erase_if(overlapping, [&](int other) { return boxes[other].max[axis] + tolerance < boxes[i].min[axis]; });
        for (const int other : overlapping)
            if (bboxesOverlap(boxes[i], boxes[other], tolerance)) action(std::min(i, other), std::max(i, other));
        overlapping.push_back(i);
    }
}

std::vector<std::pair<int, int>> findNearPairs(std::span<const BBox> boxes, double tolerance) {
    std::vector<std::pair<int, int>> pairs;
    forEachNearPair(boxes, tolerance, [&](int first, int second) { pairs.emplace_back(first, second); });
    return pairs;
}
