#include "host/geometry/polygons/EdgeSides.h"

#include <algorithm>
#include <numeric>

void addSides(std::span<const std::int32_t> ring, std::int32_t face, std::vector<EdgeSide>& sides) {
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const std::int32_t from = ring[i], to = ring[i + 1 < ring.size() ? i + 1 : 0];
        sides.push_back(
            {std::min(from, to), std::max(from, to), face, static_cast<std::int32_t>(sides.size()), from > to});
    }
}

// Starts with a counting sort by the lower point number. Only a few sides have the same one, so little is left to
// compare.
void sortByEdge(std::vector<EdgeSide>& sides) {
    std::vector<std::size_t> offsets(sides.empty() ? 1 : std::ranges::max(sides, {}, &EdgeSide::low).low + 2);
    for (const EdgeSide& side : sides) ++offsets[side.low + 1];
    std::partial_sum(offsets.begin(), offsets.end(), offsets.begin());
    std::vector<EdgeSide> sorted(sides.size());
    for (const EdgeSide& side : sides) sorted[offsets[side.low]++] = side;
    std::size_t from = 0;
    for (const std::size_t to : offsets) {
        if (to > from + 1)
            std::sort(sorted.begin() + from, sorted.begin() + to, [](const EdgeSide& a, const EdgeSide& b) {
                return a.high != b.high ? a.high < b.high : a.corner < b.corner;
            });
        from = to;
    }
    sides = std::move(sorted);
}

bool isBalanced(std::span<const EdgeSide> edge) {
    const bool isPoint = edge[0].low == edge[0].high;    // an edge without length needs no opposite side
    return isPoint || 2 * std::ranges::count_if(edge, &EdgeSide::isReversed) == std::ssize(edge);
}

bool areAllEdgesBalanced(std::span<const EdgeSide> sides) {
    bool areAllBalanced = true;
    forEachEdge(sides, [&](std::span<const EdgeSide> edge) { areAllBalanced = areAllBalanced && isBalanced(edge); });
    return areAllBalanced;
}
