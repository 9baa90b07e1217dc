#include "host/shapes/FlatSolid.h"

#include <algorithm>
#include <numeric>

#include "host/shapes/GeometryBuilder.h"
#include "host/shapes/Polygon2d.h"

namespace {

// Twice the area vector of a loop, seen from its first corner.
XYZ findTwiceArea(std::span<const int> loop, const PointPool& points) {
    XYZ sum;
    const XYZ from = points[loop[0]];
    for (std::size_t i = 2; i < loop.size(); ++i) sum += vecCross(points[loop[i - 1]] - from, points[loop[i]] - from);
    return sum;
}

// --- writing ---------------------------------------------------------------------------------------------

class FlatWriter {
public:
    FlatWriter(FlatSolid& solid, const PointPool& points) : solid_(solid), points_(points), same_(std::max(10 * points.getTolerance(), 1e-5)) {}

    Err run(Geometry& geometry) {
        // Edges that have become longer may show what is too thin to be seen.
        bool isSettled = false;
        for (int round = 0; round < 4 && !isSettled; ++round) {
            collectUses();
            if (mergeShortEdges()) collectUses();
            if (dropFlaps()) collectUses();
            if (dropSeams()) collectUses();
            if (uses_.empty()) {
                geometry.removeAll();    // it was thinner than a vertex
                return 0;
            }
            if (!isClosed()) {
                splitAtCornersBetween();
                collectUses();
                if (!isClosed()) return 1;
            }
            isSettled = !dropStraightCorners();
        }
        if (!isSettled) collectUses();
        if (!isClosed()) return 1;
        Geometry written;
        build(written);
        geometry = written;
        return 0;
    }

private:
    // One side of a loop, under the numbers of its two ends.
    struct Use {
        int low, high;
        int place;         // of its first corner, in the corners of the solid
        bool isForward;    // from the low number to the high one
        int face;
    };

    void collectUses() {
        uses_.clear();
        for (std::size_t f = 0; f < solid_.faces.size(); ++f)
            for (int l = solid_.faces[f].firstLoop; l < solid_.faces[f].endLoop; ++l) {
                const int first = solid_.loopStarts[l], count = solid_.loopStarts[l + 1] - first;
                for (int i = 0; i < count; ++i) {
                    const int from = solid_.corners[first + i], to = solid_.corners[first + (i + 1) % count];
                    uses_.push_back({std::min(from, to), std::max(from, to), first + i, from < to, static_cast<int>(f)});
                }
            }
        std::sort(uses_.begin(), uses_.end(), [](const Use& a, const Use& b) {
            return a.low != b.low ? a.low < b.low : a.high != b.high ? a.high < b.high : a.place < b.place;
        });
    }

    // Calls `f` with the uses of each edge.
    template <class Function>
    void forEachEdge(const Function& f) const {
        for (std::size_t i = 0, end; i < uses_.size(); i = end) {
            for (end = i + 1; end < uses_.size() && uses_[end].low == uses_[i].low && uses_[end].high == uses_[i].high;) ++end;
            f(std::span<const Use>(uses_.data() + i, end - i));
        }
    }

    static bool isBalanced(std::span<const Use> edge) {
        return 2 * std::count_if(edge.begin(), edge.end(), [](const Use& use) { return use.isForward; }) == std::ssize(edge);
    }

    bool isClosed() const {
        bool closed = true;
        forEachEdge([&](std::span<const Use> edge) { closed = closed && isBalanced(edge); });
        return closed;
    }

    // Replaces every loop by what `change` makes of it. Loops without an inside go; what they had in common with their
    // neighbours, these have with each other then.
    template <class Function>
    void changeLoops(const Function& change) {
        FlatSolid changed;
        std::vector<std::vector<int>> loops;
        for (const FlatFace& face : solid_.faces) {
            loops.clear();
            for (int l = face.firstLoop; l < face.endLoop; ++l) change(solid_.getLoop(l), loops.emplace_back());
            addParts(face, findSimpleLoops(loops), changed);
        }
        solid_ = std::move(changed);
    }

    // Corners that became one may have closed off a hole, cut a face into parts, or left a way there and back again.
    static std::vector<std::vector<int>> findSimpleLoops(const std::vector<std::vector<int>>& loops) {
        std::vector<std::pair<int, int>> sides;
        for (const std::vector<int>& loop : loops)
            for (std::size_t i = 0; i < loop.size(); ++i)
                if (const int to = loop[(i + 1) % loop.size()]; loop[i] != to) sides.emplace_back(loop[i], to);
        std::sort(sides.begin(), sides.end());
        // What is walked both ways has the face on both sides.
        std::vector<std::pair<int, int>> left;
        for (const auto& [from, to] : sides)
            if (!std::binary_search(sides.begin(), sides.end(), std::pair(to, from))) left.emplace_back(from, to);

        std::vector<std::vector<int>> simple;
        std::vector<bool> isUsed(left.size(), false);
        for (std::size_t start = 0; start < left.size(); ++start) {
            std::vector<int> walk;
            for (std::size_t i = start; i < left.size() && !isUsed[i];) {
                isUsed[i] = true;
                walk.push_back(left[i].first);
                const int end = left[i].second;
                if (const auto again = std::find(walk.begin(), walk.end(), end); again != walk.end()) {
                    simple.emplace_back(again, walk.end());
                    walk.erase(again, walk.end());
                }
                i = static_cast<std::size_t>(std::lower_bound(left.begin(), left.end(), std::pair(end, -1)) - left.begin());
                while (i < left.size() && left[i].first == end && isUsed[i]) ++i;
                if (i < left.size() && left[i].first != end) break;
            }
        }
        return simple;
    }

    // One face for each outline, with the holes in it.
    void addParts(const FlatFace& face, std::vector<std::vector<int>> loops, FlatSolid& changed) const {
        const auto isOutline = [&](const std::vector<int>& loop) { return loops.size() == 1 || vecDot(findTwiceArea(loop, points_), face.normal) > 0; };
        auto holes = std::stable_partition(loops.begin(), loops.end(), isOutline);
        if (holes == loops.begin()) holes = loops.end();
        for (auto outline = loops.begin(); outline != holes; ++outline) {
            changed.addLoop(*outline);
            const auto left = outline + 1 == holes ? loops.end()
                                                   : std::partition(holes, loops.end(), [&](const std::vector<int>& hole) { return liesIn(hole, *outline, face.normal); });
            for (auto hole = holes; hole != left; ++hole) changed.addLoop(*hole);
            changed.addFace(face);
            holes = loops.erase(holes, left);
        }
    }

    bool liesIn(const std::vector<int>& hole, const std::vector<int>& outline, const XYZ& normal) const {
        const Plane plane(normal, points_[outline[0]]);
        Polygon2d polygon;
        for (int corner : outline) polygon.push_back(plane.toUV(points_[corner]));
        return std::any_of(hole.begin(), hole.end(), [&](int corner) { return locatePoint(polygon, plane.toUV(points_[corner])) == PointInPolygon::Inside; });
    }

    // An edge with one face on both sides is none.
    bool dropSeams() {
        bool found = false;
        forEachEdge([&](std::span<const Use> edge) {
            for (const Use& use : edge)
                found = found || std::any_of(edge.begin(), edge.end(), [&](const Use& other) { return other.face == use.face && other.isForward != use.isForward; });
        });
        if (found) changeLoops([](std::span<const int> loop, std::vector<int>& same) { same.assign(loop.begin(), loop.end()); });
        return found;
    }

    // Part of a face that is too thin to be seen: the outline goes along a line and comes back on it.
    bool dropFlaps() {
        const auto isFlap = [&](int before, int corner, int after) {
            const XYZ a = points_[before] - points_[corner], b = points_[after] - points_[corner];
            return vecDot(a, b) > 0 && vecLength(vecCross(a, b)) <= same_ * std::max(vecLength(a), vecLength(b));
        };
        bool found = false;
        const auto copy = [&](std::span<const int> loop, std::vector<int>& kept) {
            for (std::size_t i = 0; i < loop.size(); ++i) {
                if (isFlap(loop[(i + loop.size() - 1) % loop.size()], loop[i], loop[(i + 1) % loop.size()])) found = true;
                else kept.push_back(loop[i]);
            }
        };
        std::vector<int> kept;
        for (std::size_t l = 0; l + 1 < solid_.loopStarts.size() && !found; ++l) copy(solid_.getLoop(static_cast<int>(l)), kept);
        if (found) changeLoops(copy);
        return found;
    }

    // The host knows no curve shorter than a vertex: both ends become one corner.
    bool mergeShortEdges() {
        std::vector<int> becomes;
        const auto find = [&](int i) {
            while (becomes[i] != i) i = becomes[i];
            return i;
        };
        for (const Use& use : uses_) {
            if (!vecAlmostEqual(points_[use.low], points_[use.high], kVertexTolerance) ||
                vecDist(points_[use.low], points_[use.high]) > kVertexTolerance) continue;
            if (becomes.empty()) {
                becomes.resize(points_.size());
                std::iota(becomes.begin(), becomes.end(), 0);
            }
            const int a = find(use.low), b = find(use.high);
            becomes[std::max(a, b)] = std::min(a, b);
        }
        if (becomes.empty()) return false;
        changeLoops([&](std::span<const int> loop, std::vector<int>& merged) {
            std::transform(loop.begin(), loop.end(), std::back_inserter(merged), find);
        });
        return true;
    }

    // A face may have a corner where its neighbour's edge runs straight through.
    void splitAtCornersBetween() {
        std::vector<Use> open;
        std::vector<int> ends;
        forEachEdge([&](std::span<const Use> edge) {
            if (isBalanced(edge)) return;
            open.insert(open.end(), edge.begin(), edge.end());
            ends.insert(ends.end(), {edge[0].low, edge[0].high});
        });
        std::sort(ends.begin(), ends.end());
        ends.erase(std::unique(ends.begin(), ends.end()), ends.end());
        if (ends.size() > 1000) return;    // no two corners that missed each other, but a solid that isn't one
        std::vector<std::vector<int>> between(solid_.corners.size());
        for (const Use& use : open) {
            const XYZ from = points_[use.isForward ? use.low : use.high], way = points_[use.isForward ? use.high : use.low] - from;
            const double length = vecLength(way);
            std::vector<std::pair<double, int>> found;
            for (int corner : ends) {
                const double along = vecDot(points_[corner] - from, way) / length;
                if (along <= same_ || along >= length - same_ || vecLength(vecCross(points_[corner] - from, way)) > same_ * length) continue;
                found.emplace_back(along, corner);
            }
            std::sort(found.begin(), found.end());
            for (const auto& [along, corner] : found) between[use.place].push_back(corner);
        }
        changeLoops([&](std::span<const int> loop, std::vector<int>& split) {
            for (const int& corner : loop) {
                const std::vector<int>& more = between[&corner - solid_.corners.data()];
                split.push_back(corner);
                split.insert(split.end(), more.begin(), more.end());
            }
        });
    }

    // Where only two edges meet and go on straight, nothing needs a corner.
    bool dropStraightCorners() {
        struct Neighbours { int count = 0, known[2] = {}; };
        std::vector<Neighbours> around(points_.size());
        forEachEdge([&](std::span<const Use> edge) {
            for (const auto& [here, there] : {std::pair(edge[0].low, edge[0].high), {edge[0].high, edge[0].low}}) {
                if (around[here].count < 2) around[here].known[around[here].count] = there;
                ++around[here].count;
            }
        });
        const auto isStraight = [&](int corner) {
            const Neighbours& n = around[corner];
            if (n.count != 2) return false;
            const XYZ a = points_[corner] - points_[n.known[0]], b = points_[n.known[1]] - points_[corner];
            return vecDot(a, b) > 0 && vecLength(vecCross(a, b)) <= same_ * std::max(vecLength(a), vecLength(b));
        };
        if (std::none_of(solid_.corners.begin(), solid_.corners.end(), isStraight)) return false;
        changeLoops([&](std::span<const int> loop, std::vector<int>& kept) {
            std::copy_if(loop.begin(), loop.end(), std::back_inserter(kept), [&](int corner) { return !isStraight(corner); });
        });
        return true;
    }

    void build(Geometry& geometry) {
        GeometryBuilder builder(geometry);
        builder.reserve(solid_.corners.size() / 2, uses_.size() / 2, solid_.faces.size(), solid_.loopStarts.size());
        std::vector<int> numbers(points_.size(), -1);
        for (int corner : solid_.corners)
            if (numbers[corner] < 0) numbers[corner] = builder.addPoint(points_[corner]);
        std::vector<EdgeUse> edges(solid_.corners.size());
        forEachEdge([&](std::span<const Use> uses) {
            for (const auto& [forward, back] : pairUp(uses)) {
                const int edge = builder.addEdge(numbers[uses[0].low], numbers[uses[0].high]);
                edges[forward->place] = {edge, false};
                edges[back->place] = {edge, true};
            }
        });
        for (const FlatFace& face : solid_.faces) {
            builder.beginFaceLike(*face.source, findPlane(face));
            for (int l = face.firstLoop; l < face.endLoop; ++l) {
                const std::span<const int> loop = solid_.getLoop(l);
                const bool isOuter = face.endLoop - face.firstLoop == 1 || vecDot(findTwiceArea(loop, points_), face.normal) > 0;
                builder.addLoop({edges.data() + solid_.loopStarts[l], loop.size()}, isOuter);
            }
        }
        builder.finish(solid_.getVolume(points_));
    }

    Plane findPlane(const FlatFace& face) const {
        XYZ x = face.source->getPlane().getXVec();
        x -= face.normal * vecDot(x, face.normal);
        if (vecUnit(x)) x = vecAnyNormalTo(face.normal);
        return {x, vecCross(face.normal, x), face.normal, points_[solid_.getLoop(face.firstLoop)[0]]};
    }

    // Solids may touch along an edge, which is then two edges: the faces that enclose the same piece belong together.
    std::vector<std::pair<const Use*, const Use*>> pairUp(std::span<const Use> uses) const {
        if (uses.size() == 2) return {uses[0].isForward ? std::pair(&uses[0], &uses[1]) : std::pair(&uses[1], &uses[0])};
        XYZ along = points_[uses[0].high] - points_[uses[0].low];
        vecUnit(along);
        const XYZ x = vecAnyNormalTo(along), y = vecCross(along, x);
        std::vector<std::pair<double, const Use*>> around;
        for (const Use& use : uses) {
            const XYZ into = vecCross(solid_.faces[use.face].normal, use.isForward ? along : -along);
            around.emplace_back(std::atan2(vecDot(into, y), vecDot(into, x)), &use);
        }
        std::sort(around.begin(), around.end());
        // Counter-clockwise, the inside begins at a face that runs back and ends at one that runs forward.
        std::vector<std::pair<const Use*, const Use*>> pairs;
        std::vector<const Use*> waiting;
        for (std::size_t i = 0; i < 2 * around.size() && pairs.size() < uses.size() / 2; ++i) {
            const Use* use = around[i % around.size()].second;
            if (!use) continue;
            if (!use->isForward) {
                if (i < around.size()) waiting.push_back(use);
            } else if (!waiting.empty()) {
                pairs.emplace_back(use, waiting.back());
                waiting.pop_back();
                around[i % around.size()].second = nullptr;
            }
        }
        return pairs;
    }

    FlatSolid& solid_;
    const PointPool& points_;
    const double same_;
    std::vector<Use> uses_;
};

}  // namespace

double FlatSolid::getVolume(const PointPool& points) const {
    if (corners.empty()) return 0;
    const XYZ from = points[corners[0]];
    double sum = 0;
    for (std::size_t l = 0; l + 1 < loopStarts.size(); ++l) {
        const std::span<const int> loop = getLoop(static_cast<int>(l));
        sum += vecDot(findTwiceArea(loop, points), points[loop[0]] - from);
    }
    return sum / 6;
}

void FlatSolid::turnInsideOut() {
    for (std::size_t l = 0; l + 1 < loopStarts.size(); ++l)
        std::reverse(corners.begin() + loopStarts[l], corners.begin() + loopStarts[l + 1]);
    for (FlatFace& face : faces) face.normal = -face.normal, face.offset = -face.offset;
}

bool isFlat(const Geometry& geometry) {
    return std::all_of(geometry.faces().begin(), geometry.faces().end(), [](const Face& face) { return face.isPlanar(); }) &&
           std::all_of(geometry.edges().begin(), geometry.edges().end(), [](const Edge& edge) { return edge.isLine(); });
}

void readFlatSolid(const Geometry& geometry, PointPool& points, FlatSolid& solid) {
    // The points of the triangles begin with those of the solid, and go on with those along its curves.
    const bool isCurved = !isFlat(geometry);
    const std::span<const XYZ> all = isCurved ? std::span<const XYZ>(geometry.getFacets().points) : geometry.points();
    std::vector<int> numbers;
    numbers.reserve(all.size());
    for (const XYZ& p : all) numbers.push_back(points.numberOf(p));
    std::vector<int> loop;
    const auto addCorner = [&](int number) {
        if (loop.empty() || loop.back() != number) loop.push_back(number);
    };
    const auto addLoop = [&] {
        while (loop.size() > 1 && loop.front() == loop.back()) loop.pop_back();
        if (loop.size() >= 3) solid.addLoop(loop);
        loop.clear();
    };
    for (const Face& face : geometry.faces()) {
        if (!face.isPlanar()) {
            for (const Triangle& t : face.getTriangles()) {
                XYZ normal = vecCross(all[t[1]] - all[t[0]], all[t[2]] - all[t[0]]);
                if (vecUnit(normal)) continue;
                for (std::int32_t corner : t) addCorner(numbers[corner]);
                if (loop.size() < 3) {
                    loop.clear();
                    continue;
                }
                addLoop();
                solid.addFace({normal, vecDot(all[t[0]], normal), &face});
            }
            continue;
        }
        const std::size_t before = solid.loopStarts.size();
        for (int l = 0; l < face.numLoops(); ++l) {
            const EdgeLoop& edges = face.getLoop(l);
            for (int i = 0; i < edges.numEdges(); ++i) {
                addCorner(numbers[edges.getStartNumber(i)]);
                if (!isCurved) continue;
                std::vector<XYZ> along = edges.getEdge(i).getEdgePntXyz();
                if (edges.isReversed(i)) std::reverse(along.begin(), along.end());
                for (std::size_t k = 1; k + 1 < along.size(); ++k) addCorner(points.numberOf(along[k]));
            }
            addLoop();
        }
        const XYZ normal = face.getPlane().getNorm();
        if (solid.loopStarts.size() > before) solid.addFace({normal, vecDot(face.getPlane().getOrigin(), normal), &face});
    }
}

Err writeFlatSolid(FlatSolid& solid, const PointPool& points, Geometry& geometry) { return FlatWriter(solid, points).run(geometry); }
