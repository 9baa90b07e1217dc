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
    int low, high;
};

// Sorts the connections along both loops. Returns an empty list if they cross each other, or refer to curves that don't
// exist.
std::vector<CornerPair> sortConnections(const VtxConnections& connections, const Corners& low, const Corners& high) {
    std::vector<CornerPair> pairs;
    for (const auto& [bottom, top] : connections) {
        if (bottom < 0 || top < 0 || bottom >= int(low.curveStarts.size()) || top >= int(high.curveStarts.size()))
            return {};
        pairs.push_back({low.curveStarts[bottom], high.curveStarts[top]});
    }
    // The first corner of the bottom loop may be connected with several corners of the top loop. Start with the first
    // of these.
    const int start = std::ranges::min(pairs, {}, &CornerPair::low).low;
    const auto countSteps = [&](int from, int to, int size) { return (to - from + size) % size; };
    CornerPair first{start, -1};
    for (const CornerPair& pair : pairs) {
        if (pair.low != start) continue;
        const auto isBefore = [&](const CornerPair& p) {
            return p.low == start && countSteps(p.high, pair.high, high.size()) == 1;
        };
        if (first.high < 0 || std::ranges::none_of(pairs, isBefore)) first.high = pair.high;
    }
    for (CornerPair& pair : pairs)
        pair = {countSteps(first.low, pair.low, low.size()), countSteps(first.high, pair.high, high.size())};
    // The top loop ends at the corner where it starts. Connections from the last corners of the bottom loop to that
    // corner lead to the loop's end, not to its start.
    const std::vector<CornerPair> oldPairs = pairs;
    for (CornerPair& pair : pairs) {
        const auto isPassed = [&](const CornerPair& p) { return p.low < pair.low && p.high > 0; };
        if (pair.high == 0 && std::ranges::any_of(oldPairs, isPassed)) pair.high = high.size();
    }
    std::ranges::sort(pairs, [](const CornerPair& a, const CornerPair& b) {
        return a.low != b.low ? a.low < b.low : a.high < b.high;
    });
    for (std::size_t i = 1; i < pairs.size(); ++i)
        if (pairs[i].high < pairs[i - 1].high) return {};
    for (CornerPair& pair : pairs) pair = {pair.low + first.low, pair.high + first.high};
    return pairs;
}

// Returns the two corners that would be nearest to each other if the bottom loop were moved by `offset`.
CornerPair findNearest(const Corners& low, const Corners& high, const XYZ& offset) {
    CornerPair nearest{0, 0};
    const auto distance = [&](const CornerPair& pair) {
        return vecDist(low.at(pair.low) + offset, high.at(pair.high));
    };
    for (int i = 0; i < low.size(); ++i)
        for (int k = 0; k < high.size(); ++k)
            if (distance({i, k}) < distance(nearest) - kTolerance) nearest = {i, k};
    return nearest;
}

// Two loops with the connections between them.
struct MatchedLoops {
    Corners low, high;
    XYZ offset;                       // from the middle of the bottom loop to that of the top one
    std::vector<CornerPair> pairs;    // in order, ending with the first one again; empty if the connections are invalid
};

MatchedLoops matchLoops(const CurveLoop& bottom, const CurveLoop& top, const VtxConnections& connections) {
    MatchedLoops matched{Corners(bottom), Corners(top), top.getBBox().getCenter() - bottom.getBBox().getCenter(), {}};
    auto& [low, high, offset, pairs] = matched;
    if (vecDot(bottom.getAreaVector(), top.getAreaVector()) < 0) high.flip();
    pairs = connections.empty() ? std::vector{findNearest(low, high, offset)} : sortConnections(connections, low, high);
    if (!pairs.empty()) pairs.push_back({pairs[0].low + low.size(), pairs[0].high + high.size()});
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
        const double remainder = (fraction - cornerFractions[i]) / (cornerFractions[i + 1] - cornerFractions[i]);
        points.push_back(corners.at(from + i) * (1 - remainder) + corners.at(from + i + 1) * remainder);
    }
}

}    // namespace

Err matchCorners(const CurveLoop& bottom, const CurveLoop& top, const VtxConnections& connections,
                 std::vector<XYZ>& cornersOfBottom, std::vector<XYZ>& cornersOfTop) {
    const auto& [low, high, offset, pairs] = matchLoops(bottom, top, connections);
    if (pairs.empty()) return kSolidBadInput;
    for (std::size_t i = 0; i + 1 < pairs.size(); ++i) {
        const CornerPair &from = pairs[i], &to = pairs[i + 1];
        if (from.low == to.low || from.high == to.high) return kSolidBadInput;
        std::vector<double> fractions;
        appendFractions(low, from.low, to.low, fractions);
        appendFractions(high, from.high, to.high, fractions);
        std::ranges::sort(fractions);
        const auto duplicates = std::ranges::unique(fractions, [](double a, double b) { return b - a < 1e-6; });
        fractions.erase(duplicates.begin(), duplicates.end());
        appendPoints(low, from.low, to.low, fractions, cornersOfBottom);
        appendPoints(high, from.high, to.high, fractions, cornersOfTop);
    }
    return kSolidOk;
}

Err createConnectedBlend(const CurveLoop& bottom, const CurveLoop& top, const VtxConnections& connections,
                         Geometry& solid, int madeBy) {
    if (!bottom.isValid() || !top.isValid() || bottom.isOpen() || top.isOpen()) return kSolidBadInput;
    const auto& [low, high, offset, pairs] = matchLoops(bottom, top, connections);
    if (pairs.empty()) return kSolidBadInput;

    PolygonShell shell;
    const auto addFace = [&](std::initializer_list<XYZ> corners) {
        PolygonShell::Ring ring;
        for (const XYZ& corner : corners) ring.push_back(shell.addPoint(corner));
        return shell.addFace({ring});
    };
    // Between two connections, the side is divided into triangles, each time along the shorter diagonal.
    CornerPair current = pairs[0];
    for (const CornerPair& to : pairs)
        while (current.low < to.low || current.high < to.high) {
            const double lowDiagonal = vecDist(low.at(current.low + 1) + offset, high.at(current.high)),
                         highDiagonal = vecDist(low.at(current.low) + offset, high.at(current.high + 1));
            const bool advancesLow = current.high == to.high || (current.low < to.low && lowDiagonal < highDiagonal);
            if (addFace({low.at(current.low), high.at(current.high),
                         advancesLow ? low.at(current.low + 1) : high.at(current.high + 1)}))
                return kSolidBadInput;
            ++(advancesLow ? current.low : current.high);
        }
    for (const Corners* end : {&low, &high}) {
        PolygonShell::Ring ring;
        for (const XYZ& corner : end->points) ring.push_back(shell.addPoint(corner));
        if (shell.addFace({ring})) return kSolidBadInput;
    }
    const std::unique_ptr<Geometry> blend = shell.makeGeometry();
    if (!blend || blend->isGeometryOpen() || !(blend->getVolume() > 0)) return kSolidFailed;
    for (Face& face : blend->faces()) face.setHist({FaceHist::Side, madeBy});
    mergeCoplanarFaces(*blend);
    solid.addGeometry(*blend);
    return kSolidOk;
}
