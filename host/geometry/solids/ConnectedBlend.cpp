// Blends between loops that may have different numbers of corners: flat faces connect the corners. Curves become
// polylines.
#include <algorithm>

#include "host/geometry/solids/FaceMerger.h"
#include "host/geometry/solids/PolygonShell.h"
#include "host/geometry/solids/Solids.h"

namespace {

// The corners of a loop, including the points along its curves.
struct Corners {
    std::vector<XYZ> points;
    std::vector<int> curveStarts;    // by curve: the index of its first point

    explicit Corners(const CurveLoop& loop) {
        for (const GCurve& curve : loop) {
            curveStarts.push_back(static_cast<int>(points.size()));
            const std::vector<XYZ> curvePoints = curve.evaluateTessPnts();
            points.insert(points.end(), curvePoints.begin(), curvePoints.end() - 1);
        }
    }
    int size() const { return static_cast<int>(points.size()); }
    const XYZ& at(int i) const { return points[i % size()]; }
    void flip() {
        std::ranges::reverse(points);
        for (int& start : curveStarts) start = size() - 1 - start;
    }
};

// A connection between a corner of the bottom loop and one of the top loop.
struct CornerPair {
    int bottom, top;
};

// Sorts the connections along both loops. Returns an empty list if they cross each other, or refer to curves that don't
// exist.
std::vector<CornerPair> sortConnections(const VtxConnections& connections, const Corners& bottom, const Corners& top) {
    std::vector<CornerPair> pairs;
    for (const auto& [bottomCurve, topCurve] : connections) {
        if (bottomCurve < 0 || topCurve < 0 || bottomCurve >= int(bottom.curveStarts.size()) ||
            topCurve >= int(top.curveStarts.size()))
            return {};
        pairs.push_back({bottom.curveStarts[bottomCurve], top.curveStarts[topCurve]});
    }
    // The first connected corner of the bottom loop may lead to several corners of the top loop. Start with the first
    // of these.
    const int start = std::ranges::min(pairs, {}, &CornerPair::bottom).bottom;
    const auto countSteps = [&](int from, int to, int size) { return (to - from + size) % size; };
    CornerPair first{start, -1};
    for (const CornerPair& pair : pairs) {
        if (pair.bottom != start) continue;
        const auto isBefore = [&](const CornerPair& p) {
            return p.bottom == start && countSteps(p.top, pair.top, top.size()) == 1;
        };
        if (first.top < 0 || std::ranges::none_of(pairs, isBefore)) first.top = pair.top;
    }
    for (CornerPair& pair : pairs)
        pair = {countSteps(first.bottom, pair.bottom, bottom.size()), countSteps(first.top, pair.top, top.size())};
    // The top loop ends at the corner where it starts. Connections from the last corners of the bottom loop to that
    // corner lead to the loop's end, not to its start.
    const std::vector<CornerPair> oldPairs = pairs;
    for (CornerPair& pair : pairs) {
        const auto isEarlierAndPastStart = [&](const CornerPair& p) { return p.bottom < pair.bottom && p.top > 0; };
        if (pair.top == 0 && std::ranges::any_of(oldPairs, isEarlierAndPastStart)) pair.top = top.size();
    }
    std::ranges::sort(pairs, [](const CornerPair& a, const CornerPair& b) {
        return a.bottom != b.bottom ? a.bottom < b.bottom : a.top < b.top;
    });
    for (std::size_t i = 1; i < pairs.size(); ++i)
        if (pairs[i].top < pairs[i - 1].top) return {};
    for (CornerPair& pair : pairs) pair = {pair.bottom + first.bottom, pair.top + first.top};
    return pairs;
}

// Returns the two corners that would be nearest to each other if the bottom loop were moved by `offset`.
CornerPair findNearestCorners(const Corners& bottom, const Corners& top, const XYZ& offset) {
    CornerPair nearest{0, 0};
    const auto distance = [&](const CornerPair& pair) {
        return vecDist(bottom.at(pair.bottom) + offset, top.at(pair.top));
    };
    for (int i = 0; i < bottom.size(); ++i)
        for (int k = 0; k < top.size(); ++k)
            if (distance({i, k}) < distance(nearest) - kTolerance) nearest = {i, k};
    return nearest;
}

// Two loops with the connections between them.
struct MatchedLoops {
    Corners bottom, top;
    XYZ offset;                       // from the middle of the bottom loop to that of the top one
    std::vector<CornerPair> pairs;    // in order, ending with the first one again; empty if the connections are invalid
};

MatchedLoops matchLoops(const CurveLoop& bottom, const CurveLoop& top, const VtxConnections& connections) {
    MatchedLoops matched{Corners(bottom), Corners(top), top.getBBox().getCenter() - bottom.getBBox().getCenter(), {}};
    std::vector<CornerPair>& pairs = matched.pairs;
    if (vecDot(bottom.getAreaVector(), top.getAreaVector()) < 0) matched.top.flip();
    pairs = connections.empty() ? std::vector{findNearestCorners(matched.bottom, matched.top, matched.offset)}
                                : sortConnections(connections, matched.bottom, matched.top);
    if (!pairs.empty()) pairs.push_back({pairs[0].bottom + matched.bottom.size(), pairs[0].top + matched.top.size()});
    return matched;
}

// Appends the relative positions, from 0 to 1, of the corners on the stretch from one corner to another. Leaves out the
// last corner.
void appendFractions(const Corners& corners, int from, int to, std::vector<double>& fractions) {
    std::vector<double> lengths{0};
    for (int i = from; i < to; ++i) lengths.push_back(lengths.back() + vecDist(corners.at(i), corners.at(i + 1)));
    for (int i = 0; i < to - from; ++i) fractions.push_back(lengths[i] / lengths.back());
}

// Appends the points that lie at these fractions of the stretch from one corner to another.
void appendPoints(const Corners& corners, int from, int to, const std::vector<double>& fractions,
                  std::vector<XYZ>& points) {
    std::vector<double> cornerFractions;
    appendFractions(corners, from, to, cornerFractions);
    cornerFractions.push_back(1);
    for (const double fraction : fractions) {
        const int i =
            static_cast<int>(std::ranges::upper_bound(cornerFractions, fraction) - cornerFractions.begin()) - 1;
        const double sideFraction = (fraction - cornerFractions[i]) / (cornerFractions[i + 1] - cornerFractions[i]);
        points.push_back(corners.at(from + i) * (1 - sideFraction) + corners.at(from + i + 1) * sideFraction);
    }
}

}    // namespace

Err matchCorners(const CurveLoop& bottom, const CurveLoop& top, const VtxConnections& connections,
                 std::vector<XYZ>& cornersOfBottom, std::vector<XYZ>& cornersOfTop) {
    const MatchedLoops loops = matchLoops(bottom, top, connections);
    if (loops.pairs.empty()) return kSolidBadInput;
    for (std::size_t i = 0; i + 1 < loops.pairs.size(); ++i) {
        const CornerPair &from = loops.pairs[i], &to = loops.pairs[i + 1];
        if (from.bottom == to.bottom || from.top == to.top) return kSolidBadInput;
        std::vector<double> fractions;
        appendFractions(loops.bottom, from.bottom, to.bottom, fractions);
        appendFractions(loops.top, from.top, to.top, fractions);
        std::ranges::sort(fractions);
        const auto duplicates = std::ranges::unique(fractions, [](double a, double b) { return b - a < 1e-6; });
        fractions.erase(duplicates.begin(), duplicates.end());
        appendPoints(loops.bottom, from.bottom, to.bottom, fractions, cornersOfBottom);
        appendPoints(loops.top, from.top, to.top, fractions, cornersOfTop);
    }
    return kSolidOk;
}

Err createConnectedBlend(const CurveLoop& bottom, const CurveLoop& top, const VtxConnections& connections,
                         Geometry& solid, int madeByElement) {
    if (!bottom.isValid() || !top.isValid() || bottom.isOpen() || top.isOpen()) return kSolidBadInput;
    const MatchedLoops loops = matchLoops(bottom, top, connections);
    if (loops.pairs.empty()) return kSolidBadInput;

    PolygonShell shell;
    const auto addFace = [&](std::initializer_list<XYZ> corners) {
        PolygonShell::Ring ring;
        for (const XYZ& corner : corners) ring.push_back(shell.addPoint(corner));
        return shell.addFace({ring});
    };
    // Between two connections, the side is divided into triangles, each time along the shorter diagonal.
    CornerPair current = loops.pairs[0];
    for (const CornerPair& to : loops.pairs)
        while (current.bottom < to.bottom || current.top < to.top) {
            const double bottomDiagonal =
                             vecDist(loops.bottom.at(current.bottom + 1) + loops.offset, loops.top.at(current.top)),
                         topDiagonal =
                             vecDist(loops.bottom.at(current.bottom) + loops.offset, loops.top.at(current.top + 1));
            const bool advancesBottom =
                current.top == to.top || (current.bottom < to.bottom && bottomDiagonal < topDiagonal);
            if (addFace({loops.bottom.at(current.bottom), loops.top.at(current.top),
                         advancesBottom ? loops.bottom.at(current.bottom + 1) : loops.top.at(current.top + 1)}))
                return kSolidBadInput;
            ++(advancesBottom ? current.bottom : current.top);
        }
    for (const Corners* end : {&loops.bottom, &loops.top}) {
        PolygonShell::Ring ring;
        for (const XYZ& corner : end->points) ring.push_back(shell.addPoint(corner));
        if (shell.addFace({ring})) return kSolidBadInput;
    }
    const std::unique_ptr<Geometry> blend = shell.makeGeometry();
    if (!blend || blend->isGeometryOpen() || !(blend->getVolume() > 0)) return kSolidFailed;
    for (Face& face : blend->faces()) face.setHist({FaceHist::Side, madeByElement});
    mergeCoplanarFaces(*blend);
    solid.addGeometry(*blend);
    return kSolidOk;
}
