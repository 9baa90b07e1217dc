/*
 * Overlays the boundaries that two solids have just below and just above one plane, and finds the
 * faces that the result of a boolean has in this plane. beginPlane chooses the view and clears the
 * previous plane, addSegment collects directed boundaries, run merges and splits them and picks
 * the sides of faces, and getFaces then joins those sides into outlines with holes. Each segment
 * stores how the counts of four layers change from its right to its left, so the counts on one
 * side give those on the other. The long loops draw on CutBudget, and run returns
 * kSolidTookTooLong once it is used up.
 */
#include "host/geometry/booleans/PlaneOverlay.h"

#include <algorithm>
#include <map>

#include "host/geometry/polygons/Intervals.h"
#include "host/geometry/polygons/Polygon2d.h"
#include "host/geometry/solids/CutBudget.h"

namespace {

// The time to compare a segment with another one, and to find its intersection with one that is near.
constexpr std::chrono::nanoseconds kTimeForComparison{1}, kTimeForIntersection{30};

// Asked twice for each side of a segment, once just below the plane and once just above it. The
// result has a face only where the two answers differ.
bool isInResult(BooleanType type, bool isInFirst, bool isInSecond) {
    switch (type) {
        case BooleanType::Union: return isInFirst || isInSecond;
        case BooleanType::Difference: return isInFirst && !isInSecond;
        case BooleanType::Intersection: return isInFirst && isInSecond;
    }
    return false;
}

}    // namespace

// Must come before the segments of a plane are added, as their left and right depend on the view
// chosen here. The points stay, so indices remain valid from one plane to the next.
void PlaneOverlay::beginPlane(const XYZ& normal, const BBox& wantedBox) {
    const XYZ margin = XYZ(4, 4, 4) * tolerance_;
    wantedBox_ = {wantedBox.min - margin, wantedBox.max + margin};
    // The plane is projected along the axis nearest to its normal, which costs nothing and distorts it least.
    const int axis = vecMaxCompIdx(normal);
    // The cyclic order makes u, v and the axis right-handed: axis 2 gives u = 0 and v = 1. For a
    // normal that points the other way, the swap below mirrors the view, so the plane is seen from
    // the side its normal points to, and "above" is that side.
    view_ = {(axis + 1) % 3, (axis + 2) % 3};
    viewFromBelow_ = {view_.v, view_.u};
    if (normal[axis] < 0) std::swap(view_, viewFromBelow_);
    segments_.clear();
    upwardSides_.clear();
    downwardSides_.clear();
}

// What lies beside a segment is found by counting the boundaries that a ray from infinity crosses on its way there. So
// a section matters if such a ray to the wanted area may cross it. Rays run along either axis.
bool PlaneOverlay::needsSectionIn(const BBox& box) const {
    const auto [u, v] = view_;
    const auto overlapsAlong = [&](int axis) {
        return box.min[axis] <= wantedBox_.max[axis] && box.max[axis] >= wantedBox_.min[axis];
    };
    // Rays come from the positive end of u or v, so a box that lies entirely below the wanted area
    // in either coordinate can't matter. With a wanted area of 0 to 10 in both, a box at u 20 to
    // 30 and v 5 to 6 is needed, but one at u -30 to -20 isn't, nor is one at 20 to 30 in both.
    return box.max[u] >= wantedBox_.min[u] && box.max[v] >= wantedBox_.min[v] && (overlapsAlong(u) || overlapsAlong(v));
}

// The layers that are set in the bit mask lie to the left of the direction from `from` to `to`.
// Bits 0 and 1 are the first solid below and above the plane, bits 2 and 3 the second one.
void PlaneOverlay::addSegment(int from, int to, int layers) {
    if (from == to) return;
    Segment segment{std::min(from, to), std::max(from, to), {}};
    // Segments are stored with the smaller index first, so that coincident ones compare equal.
    // Reversing one swaps its sides and thus the sign: from 7 to 3 with layers 1 becomes 3 to 7
    // with counts[0] = -1.
    for (int i = 0; i < 4; ++i)
        if (layers >> i & 1) segment.change.counts[i] = from < to ? 1 : -1;
    segments_.push_back(segment);
}

Err PlaneOverlay::run(BooleanType type) {
    // Merging first saves splitting segments that cancel out. It is needed again after the split,
    // because partly overlapping segments only then have coincident parts, and findLeftSides
    // relies on each pair of points occurring once.
    mergeSegments();
    if (Err err = splitSegments()) return err;
    mergeSegments();
    std::vector<LayerCounts> leftCounts;
    if (Err err = findLeftSides(leftCounts)) return err;
    for (std::size_t i = 0; i < segments_.size(); ++i) {
        const Segment& segment = segments_[i];
        if (!isWanted(segment)) continue;
        const LayerCounts& left = leftCounts[i];
        bool hasFace[2][2];    // whether there is a face: [outside above, outside below][left, right of the segment]
        for (int side : {0, 1}) {
            const auto isIn = [&](int layer) {
                // The change is left minus right, so subtracting it gives the right side. Counts
                // above 1 occur where boundaries of the same layer overlap, and still mean inside.
                return left.counts[layer] - (side ? segment.change.counts[layer] : 0) > 0;
            };
            const bool isSolidBelow = isInResult(type, isIn(0), isIn(2)),
                       isSolidAbove = isInResult(type, isIn(1), isIn(3));
            hasFace[0][side] = isSolidBelow && !isSolidAbove;
            hasFace[1][side] = isSolidAbove && !isSolidBelow;
        }
        // If both sides have the face or neither has, the segment lies within a face or outside,
        // and is no side of it. Otherwise the side is directed so that the face is on its left.
        // With a left count of {1, 0, 0, 0} and the same change, a difference has an upward face
        // on the left only, so the side runs from `from` to `to`.
        if (hasFace[0][0] != hasFace[0][1])
            upwardSides_.emplace_back(hasFace[0][0] ? segment.from : segment.to,
                                      hasFace[0][0] ? segment.to : segment.from);
        // Directed the other way round, because the view from below is mirrored. There, too, the
        // face is then on the left.
        if (hasFace[1][0] != hasFace[1][1])
            downwardSides_.emplace_back(hasFace[1][0] ? segment.to : segment.from,
                                        hasFace[1][0] ? segment.from : segment.to);
    }
    return 0;
}

// Merges coincident segments, and removes those across which nothing changes.
void PlaneOverlay::mergeSegments() {
    // Sorting puts coincident segments next to each other, so that one pass can add up their
    // changes.
    std::sort(segments_.begin(), segments_.end(),
              [](const Segment& a, const Segment& b) { return a.from != b.from ? a.from < b.from : a.to < b.to; });
    std::size_t numKept = 0;
    for (std::size_t i = 0, end; i < segments_.size(); i = end) {
        Segment merged = segments_[i];
        for (end = i + 1;
             end < segments_.size() && segments_[end].from == merged.from && segments_[end].to == merged.to; ++end)
            for (int k = 0; k < 4; ++k) merged.change.counts[k] += segments_[end].change.counts[k];
        // Two adjoining areas of the same layer contribute their common edge in opposite
        // directions: 1 and -1 add up to 0, and the edge vanishes. The kept segments move to the
        // front, which overwrites only entries that have already been read.
        if (std::any_of(std::begin(merged.change.counts), std::end(merged.change.counts),
                        [](int count) { return count != 0; }))
            segments_[numKept++] = merged;
    }
    segments_.resize(numKept);
}

// Stores the point in which two segments cross, unless one of them ends there.
void PlaneOverlay::intersect(std::size_t a, std::size_t b) {
    const Segment &p = segments_[a], &q = segments_[b];
    // Segments with a common end already meet in a shared point, so they need no new one.
    if (p.from == q.from || p.from == q.to || p.to == q.from || p.to == q.to) return;
    const UV a0 = at(p.from), a1 = at(p.to), b0 = at(q.from), b1 = at(q.to);
    const double lengthA = std::hypot(a1.u - a0.u, a1.v - a0.v), lengthB = std::hypot(b1.u - b0.u, b1.v - b0.v);
    // These are the signed distances of each segment's ends from the line through the other one.
    const double startB = cross(a0, a1, b0) / lengthA, endB = cross(a0, a1, b1) / lengthA;
    const double startA = cross(b0, b1, a0) / lengthB, endA = cross(b0, b1, a1) / lengthB;
    // An end that lies on the other segment splits it later, like any other point.
    const auto isAcross = [&](double start, double end) {
        return (start > tolerance_ && end < -tolerance_) || (start < -tolerance_ && end > tolerance_);
    };
    if (!isAcross(startA, endA) || !isAcross(startB, endB)) return;
    const XYZ from = points_[q.from];
    // The distances also tell where the crossing lies: with startB = 3 and endB = -1 it is at 3 /
    // 4 of the way along q. isAcross ensures that the divisor is larger than twice the tolerance.
    const int crossing = points_.findOrAdd(from + (points_[q.to] - from) * (startB / (startB - endB)));
    crossings_[a].push_back(crossing);
    crossings_[b].push_back(crossing);
}

// Splits all segments where others cross or touch them.
Err PlaneOverlay::splitSegments() {
    // Sweep along the larger extent, so that only neighbours are compared. For a few segments it makes no difference.
    BBox extent;
    for (const Segment& segment : segments_)
        for (int point : {segment.from, segment.to}) extent.add({at(point).u, at(point).v, 0});
    // Swapping u and v mirrors the plane, which is harmless here: only distances, positions and
    // the absolute value of a cross product are used.
    const bool isTall = segments_.size() > 64 && extent.max.y - extent.min.y > extent.max.x - extent.min.x;
    const auto toSweepCoordinates = [&](int point) { return isTall ? UV{at(point).v, at(point).u} : at(point); };
    struct Box {
        double lowU, highU, lowV, highV;
        std::size_t segment;
    };
    std::vector<Box> boxes;
    for (std::size_t i = 0; i < segments_.size(); ++i) {
        const UV a = toSweepCoordinates(segments_[i].from), b = toSweepCoordinates(segments_[i].to);
        // The boxes are enlarged so that segments that merely touch, within the tolerance, count
        // as near.
        boxes.push_back({std::min(a.u, b.u) - tolerance_, std::max(a.u, b.u) + tolerance_,
                         std::min(a.v, b.v) - tolerance_, std::max(a.v, b.v) + tolerance_, i});
    }
    // Sorted by lowU, the inner loop below can stop at the first box that starts beyond the
    // current one. Each pair is met once, from the box that comes first.
    std::sort(boxes.begin(), boxes.end(), [](const Box& a, const Box& b) { return a.lowU < b.lowU; });
    crossings_.assign(segments_.size(), {});
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        std::size_t j = i + 1, numNear = 0;
        for (; j < boxes.size() && boxes[j].lowU <= boxes[i].highU; ++j)
            if (boxes[j].lowV <= boxes[i].highV && boxes[i].lowV <= boxes[j].highV)
                intersect(boxes[i].segment, boxes[j].segment), ++numNear;
        if (!CutBudget::spend(kTimeForComparison * (j - i) + kTimeForIntersection * numNear)) return kSolidTookTooLong;
    }

    std::vector<std::pair<double, int>> sortedPoints;    // all points, in the order of the sweep
    for (std::size_t i = 0; i < segments_.size(); ++i) {
        for (int point : {segments_[i].from, segments_[i].to})
            sortedPoints.emplace_back(toSweepCoordinates(point).u, point);
        for (int point : crossings_[i]) sortedPoints.emplace_back(toSweepCoordinates(point).u, point);
        crossings_[i].clear();
    }
    std::sort(sortedPoints.begin(), sortedPoints.end());
    // A point shared by several segments occurs once for each, always with the same coordinate, so
    // its copies are adjacent after sorting.
    sortedPoints.erase(std::unique(sortedPoints.begin(), sortedPoints.end()), sortedPoints.end());

    std::vector<Segment> newSegments;
    std::vector<std::pair<double, int>> cuts;
    for (const Box& box : boxes) {
        const Segment segment = segments_[box.segment];
        const UV from = toSweepCoordinates(segment.from), to = toSweepCoordinates(segment.to);
        const double length = std::hypot(to.u - from.u, to.v - from.v);
        cuts.clear();
        // Point indices start at 0, so -1 makes the search include points that lie exactly at
        // lowU.
        const auto first = std::lower_bound(sortedPoints.begin(), sortedPoints.end(), std::pair(box.lowU, -1));
        auto next = first;
        for (; next != sortedPoints.end() && next->first <= box.highU; ++next) {
            const UV p = toSweepCoordinates(next->second);
            if (p.v < box.lowV || p.v > box.highV || next->second == segment.from || next->second == segment.to)
                continue;
            const double position = ((p.u - from.u) * (to.u - from.u) + (p.v - from.v) * (to.v - from.v)) / length;
            // The point must project strictly between the ends and lie within the tolerance of the
            // line. It needn't lie exactly on it: the parts bend slightly to pass through it, so
            // that all segments that meet there share the same point.
            if (position <= 0 || position >= length || std::abs(cross(from, to, p)) > tolerance_ * length) continue;
            cuts.emplace_back(position, next->second);
        }
        if (!CutBudget::spend(kTimeForComparison * (next - first))) return kSolidTookTooLong;
        std::sort(cuts.begin(), cuts.end());
        // Added after sorting, as the other positions are all smaller than the length.
        cuts.emplace_back(length, segment.to);
        int start = segment.from;
        for (const auto& [position, end] : cuts) {
            Segment part{std::min(start, end), std::max(start, end), segment.change};
            // Each part again has its smaller index first. A segment from 2 to 9 that is cut at
            // points 12 and 5 gives 2 to 12, then 5 to 12 with negated counts because it runs
            // backwards, then 5 to 9.
            if (start > end)
                for (int& count : part.change.counts) count = -count;
            if (start != end) newSegments.push_back(part);
            start = end;
        }
    }
    segments_ = std::move(newSegments);
    return 0;
}

// Counts the boundaries that rays from infinity cross. Thousands of notches in one edge may lie on the same ray, so the
// crossings of each ray are kept, with the boundaries counted so far.
class PlaneOverlay::BoundaryCounter {
public:
    // Computing the ranges calls at(), which reads overlay_ and isRotated_, so these two must be
    // declared before vRanges_. The segments must not change while the counter exists, as it keeps
    // their indices and crossings.
    BoundaryCounter(const PlaneOverlay& overlay, bool isRotated)
        : overlay_(overlay), isRotated_(isRotated), vRanges_(findVRanges()) {}

    UV at(int point) const {
        const UV p = overlay_.at(point);
        // Turns the plane by a quarter, so that a ray along v can be handled like one along u.
        // Unlike a swap of coordinates, this keeps left and right, and with them the signs of the
        // changes.
        return isRotated_ ? UV{p.v, -p.u} : p;
    }

    // Counts the boundaries between infinity and a point, except for one segment.
    LayerCounts countBoundariesUntil(UV point, const Segment& ignored) {
        const std::vector<Crossing>& crossings = getCrossingsAt(point.v);
        const auto end =
            std::ranges::partition_point(crossings, [&](const Crossing& crossing) { return crossing.u > point.u; });
        // The crossings are sorted from infinity inwards and hold running sums, so the last one
        // beyond the point already has the total.
        LayerCounts sum = end == crossings.begin() ? LayerCounts() : end[-1].sum;
        // The point usually lies on the ignored segment itself, where rounding decides whether its
        // crossing counts as beyond. The same formula as in getCrossingsAt gives the same answer
        // here, so the contribution is taken back exactly if it was included.
        if (crosses(ignored, point.v) && findCrossing(ignored, point.v) > point.u)
            add(sum, ignored, startsBelow(ignored, point.v) ? -1 : 1);
        return sum;
    }

    static void add(LayerCounts& sum, const Segment& segment, int sign) {
        for (int k = 0; k < 4; ++k) sum.counts[k] += sign * segment.change.counts[k];
    }

private:
    struct Crossing {
        double u;
        LayerCounts sum;
    };

    std::vector<Intervals::Range> findVRanges() const {
        std::vector<Intervals::Range> vRanges;
        for (const Segment& segment : overlay_.segments_)
            vRanges.push_back(std::minmax({at(segment.from).v, at(segment.to).v}));
        return vRanges;
    }

    bool startsBelow(const Segment& segment, double v) const { return at(segment.from).v <= v; }
    // An end at exactly v counts as below. A chain that rises through v = 0, 1 and 2 is thus
    // crossed once by a ray at 1, by its second segment only. Segments parallel to the ray don't
    // cross it, so findCrossing can't divide by zero.
    bool crosses(const Segment& segment, double v) const { return startsBelow(segment, v) != (at(segment.to).v <= v); }
    double findCrossing(const Segment& segment, double v) const {
        const UV c = at(segment.from), d = at(segment.to);
        return c.u + (d.u - c.u) * (v - c.v) / (d.v - c.v);
    }

    const std::vector<Crossing>& getCrossingsAt(double v) {
        constexpr std::size_t kMaxKeptCrossings = 1'000'000;
        if (const auto found = crossingsByV_.find(v); found != crossingsByV_.end()) return found->second;
        // Limits the memory. Clearing invalidates the references returned earlier, so a caller
        // must be done with one before it asks for another ray.
        if (numKeptCrossings_ > kMaxKeptCrossings) crossingsByV_.clear(), numKeptCrossings_ = 0;
        std::vector<Crossing>& crossings = crossingsByV_[v];
        vRanges_.forEachNear(v, [&](int i) {
            const Segment& segment = overlay_.segments_[i];
            if (!crosses(segment, v)) return;
            // The ray comes from the positive end of u. It passes a rising segment from right to
            // left, which adds the change, and a falling one from left to right, which subtracts
            // it.
            add(crossings.emplace_back(findCrossing(segment, v)).sum, segment, startsBelow(segment, v) ? 1 : -1);
        });
        (void)CutBudget::spend(kTimeForIntersection * crossings.size());    // findLeftSides stops if no time is left
        std::ranges::sort(crossings, std::greater(), &Crossing::u);
        // Turns the single changes into running sums: 1, -1, 1 in a layer becomes 1, 0, 1.
        for (std::size_t i = 1; i < crossings.size(); ++i)
            for (int k = 0; k < 4; ++k) crossings[i].sum.counts[k] += crossings[i - 1].sum.counts[k];
        numKeptCrossings_ += crossings.size();
        return crossings;
    }

    const PlaneOverlay& overlay_;
    const bool isRotated_;
    const Intervals vRanges_;
    std::map<double, std::vector<Crossing>> crossingsByV_;
    std::size_t numKeptCrossings_ = 0;
};

// Finds what lies to the left of each wanted segment, by counting the boundaries that a ray from infinity crosses.
// Where only two segments meet, both have the same solids on either side, so each chain of such segments needs only one
// ray.
Err PlaneOverlay::findLeftSides(std::vector<LayerCounts>& leftCounts) const {
    BoundaryCounter alongU(*this, false), alongV(*this, true);
    std::vector<std::pair<int, std::size_t>> ends;
    for (std::size_t i = 0; i < segments_.size(); ++i) {
        ends.emplace_back(segments_[i].from, i);
        ends.emplace_back(segments_[i].to, i);
    }
    std::sort(ends.begin(), ends.end());
    // Returns the other segment at the point if exactly two meet there, and otherwise the given
    // one. That one is already done, so the loop that follows a chain ends.
    const auto findNext = [&](int point, std::size_t segment) {
        const auto first = std::lower_bound(ends.begin(), ends.end(), std::pair(point, std::size_t{0}));
        const bool isPair =
            ends.end() - first >= 2 && first[1].first == point && (ends.end() - first == 2 || first[2].first != point);
        return isPair ? first[first->second == segment ? 1 : 0].second : segment;
    };
    leftCounts.assign(segments_.size(), {});
    std::vector<bool> isDone;
    // Segments that aren't wanted count as done, so they get no ray and end a chain. Their counts
    // stay zero, and run skips them.
    for (const Segment& segment : segments_) isDone.push_back(!isWanted(segment));
    for (std::size_t start = 0; start < segments_.size(); ++start) {
        if (isDone[start]) continue;
        leftCounts[start] = findLeftCounts(start, alongU, alongV);
        // Spends nothing, but notices if the rays have used up the budget.
        if (!CutBudget::spend({})) return kSolidTookTooLong;
        isDone[start] = true;
        // Follows the chain from both ends of the segment. A closed chain ends when it returns to
        // a segment that is done.
        for (int point : {segments_[start].from, segments_[start].to})
            for (std::size_t current = start, next; next = findNext(point, current), !isDone[next]; current = next) {
                leftCounts[next] = leftCounts[current];
                // If both segments start or both end at the point, they run against each other,
                // and the left of one is the right of the other. For 3 to 7 and 5 to 7, a left
                // count of 1 with a change of 1 on the first gives 0 on the left of the second.
                const bool isOpposite = (segments_[current].to == point) != (segments_[next].from == point);
                for (int k = 0; k < 4 && isOpposite; ++k)
                    leftCounts[next].counts[k] = leftCounts[current].counts[k] - segments_[current].change.counts[k];
                isDone[next] = true;
                point = segments_[next].from == point ? segments_[next].to : segments_[next].from;
            }
    }
    return 0;
}

// Finds what lies to the left of a segment: counts the boundaries from infinity, where everything is outside, to the
// segment's middle.
PlaneOverlay::LayerCounts PlaneOverlay::findLeftCounts(std::size_t segment, BoundaryCounter& alongU,
                                                       BoundaryCounter& alongV) const {
    const UV from = at(segments_[segment].from), to = at(segments_[segment].to);
    // Counts along u or v, whichever crosses the segment at the larger angle.
    BoundaryCounter& rays = std::abs(to.v - from.v) >= std::abs(to.u - from.u) ? alongU : alongV;
    const UV a = rays.at(segments_[segment].from), b = rays.at(segments_[segment].to);
    // The segment itself is left out, because its middle lies on it and rounding could put it on
    // either side.
    LayerCounts counts = rays.countBoundariesUntil({(a.u + b.u) / 2, (a.v + b.v) / 2}, segments_[segment]);
    // The ray arrives from larger u, which is the right side of a rising segment, so its own
    // change leads to the left. For the right edge of a square that runs upwards, 0 becomes 1. A
    // falling segment is reached from its left already.
    if (b.v > a.v) BoundaryCounter::add(counts, segments_[segment], 1);
    return counts;
}

// Needs the sides that run has stored. In each face, the outline comes first and its holes follow.
std::vector<std::vector<PlaneOverlay::Loop>> PlaneOverlay::getFaces(bool facingUp) const {
    const View view = facingUp ? view_ : viewFromBelow_;
    std::vector<Loop> loops = traceLoops(facingUp ? upwardSides_ : downwardSides_, view);
    if (loops.size() == 1) return {std::move(loops)};
    std::vector<std::vector<Loop>> faces;
    std::vector<Polygon2d> outlines;
    std::vector<std::pair<Loop, Polygon2d>> holes;
    for (Loop& loop : loops) {
        Polygon2d polygon;
        for (int point : loop) polygon.push_back(at(point, view));
        // Faces lie to the left of their sides, so outlines run counterclockwise in this view and
        // have a positive area, while holes run clockwise. Holes wait until all outlines are
        // known.
        if (signedArea(polygon) > 0) {
            faces.push_back({std::move(loop)});
            outlines.push_back(std::move(polygon));
        } else {
            holes.emplace_back(std::move(loop), std::move(polygon));
        }
    }
    for (auto& [hole, polygon] : holes) {
        // Finds the smallest outline around the hole, which may touch the outline at some corners, but not at all of
        // them.
        std::size_t outline = 0;
        // Outlines can be nested, for example an island in the hole of a larger face. If a hole
        // lies within outlines of area 100 and 4, it belongs to the one of 4. With a single
        // outline there is nothing to search.
        double smallest = std::numeric_limits<double>::infinity();
        for (std::size_t i = 0; i < faces.size() && faces.size() > 1; ++i) {
            const auto isInside = [&](UV p) {
                return locatePoint(outlines[i], p, tolerance_) == PointInPolygon::Inside;
            };
            if (std::none_of(polygon.begin(), polygon.end(), isInside)) continue;
            if (const double area = signedArea(outlines[i]); area < smallest) smallest = area, outline = i;
        }
        if (outline < faces.size()) faces[outline].push_back(std::move(hole));
    }
    return faces;
}

// Follows the sides and turns left as sharply as possible, so that faces that touch at a corner stay separate.
std::vector<PlaneOverlay::Loop> PlaneOverlay::traceLoops(const std::vector<std::pair<int, int>>& sides,
                                                         View view) const {
    std::vector<std::pair<int, int>> sortedSides = sides;
    std::sort(sortedSides.begin(), sortedSides.end());
    std::vector<bool> isUsed(sortedSides.size(), false);
    const auto findNextSide = [&](std::pair<int, int> side) {
        // Finds the sides that start where this one ends. They are adjacent, as the sides are
        // sorted by their start.
        auto [first, last] = std::equal_range(sortedSides.begin(), sortedSides.end(), std::pair(side.second, 0),
                                              [](auto a, auto b) { return a.first < b.first; });
        std::size_t best = sortedSides.size();
        double smallestAngle = std::numeric_limits<double>::infinity();
        const UV corner = at(side.second, view), previousCorner = at(side.first, view);
        for (; first != last; ++first) {
            const auto i = static_cast<std::size_t>(first - sortedSides.begin());
            if (isUsed[i]) continue;
            const UV nextCorner = at(first->second, view);
            const double a = std::atan2(previousCorner.v - corner.v, previousCorner.u - corner.u),
                         b = std::atan2(nextCorner.v - corner.v, nextCorner.u - corner.u);
            // This is the angle on the left, between the way back and the way on, above 0 and up
            // to a full turn. Coming from the west, a turn to the north gives 180 - 90 = 90
            // degrees and one to the south 180 + 90 = 270, so north wins. Going straight back
            // counts as 360 and is the last choice.
            const double innerAngle = a > b ? a - b : a - b + 2 * kPi;
            if (innerAngle < smallestAngle) smallestAngle = innerAngle, best = i;
        }
        return best;
    };
    std::vector<Loop> loops;
    for (std::size_t start = 0; start < sortedSides.size(); ++start) {
        if (isUsed[start]) continue;
        Loop loop;
        // If no unused side continues the path, findNextSide returns the number of sides, which
        // ends the loop.
        for (std::size_t i = start; i < sortedSides.size(); i = findNextSide(sortedSides[i])) {
            isUsed[i] = true;
            // If a corner is reached again, a separate loop is complete.
            if (const auto repeated = std::find(loop.begin(), loop.end(), sortedSides[i].first);
                repeated != loop.end()) {
                // If the path 1, 2, 3, 4 returns to 2, the loop 2, 3, 4 is split off and 1
                // remains. The corner 2 is then added again, because the path goes on from there.
                loops.emplace_back(repeated, loop.end());
                loop.erase(repeated, loop.end());
            }
            loop.push_back(sortedSides[i].first);
            if (sortedSides[i].second == loop.front()) break;
        }
        if (!loop.empty()) loops.push_back(std::move(loop));
    }
    return loops;
}
