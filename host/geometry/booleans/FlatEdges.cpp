#include "host/geometry/booleans/FlatEdges.h"

void FlatEdges::collect(const FlatSolid& solid) {
    uses_.clear();
    for (std::size_t f = 0; f < solid.faces.size(); ++f)
        for (int l = solid.faces[f].firstLoop; l < solid.faces[f].endLoop; ++l) {
            const int first = solid.loopStarts[l], count = solid.loopStarts[l + 1] - first;
            for (int i = 0; i < count; ++i) {
                const int from = solid.corners[first + i], to = solid.corners[first + (i + 1) % count];
                uses_.push_back({std::min(from, to), std::max(from, to), first + i, from < to, static_cast<int>(f)});
            }
        }
    std::sort(uses_.begin(), uses_.end(), [](const FlatEdgeUse& a, const FlatEdgeUse& b) {
        return a.low != b.low ? a.low < b.low : a.high != b.high ? a.high < b.high : a.place < b.place;
    });
}

bool FlatEdges::areClosed() const {
    bool areClosed = true;
    forEach([&](std::span<const FlatEdgeUse> edge) { areClosed = areClosed && isBalanced(edge); });
    return areClosed;
}
