#include "host/geometry/kernel/CutCache.h"

#include <algorithm>
#include <deque>
#include <mutex>
#include <ranges>

#include "host/geometry/solids/FaceMerger.h"

namespace {

constexpr double kPointTolerance = 1e-5;    // smaller differences don't matter to the kernel's cuts; see KernelCut.cpp

// Returns the first point whose distance is at least 90 % of the largest, so that rounding errors can't decide between
// points that are equally far away.
template <class Distance>
const XYZ& findFarPoint(std::span<const XYZ> points, const Distance& distance) {
    const double farthest = std::ranges::max(points | std::views::transform(distance));
    return *std::ranges::find_if(points, [&](const XYZ& p) { return !(distance(p) < 0.9 * farthest); });
}

// Returns a coordinate system that moves and turns with the points. In it, equal solids have equal coordinates.
Trf findFrame(std::span<const XYZ> points) {
    Trf frame;
    if (points.empty()) return frame;
    frame.origin = points[0];
    XYZ x = findFarPoint(points, [&](const XYZ& p) { return vecDist(p, frame.origin); }) - frame.origin;
    if (vecUnit(x)) return frame;
    const auto getOffsetFromXAxis = [&](const XYZ& p) { return (p - frame.origin) - x * vecDot(p - frame.origin, x); };
    XYZ y = getOffsetFromXAxis(findFarPoint(points, [&](const XYZ& p) { return vecLength(getOffsetFromXAxis(p)); }));
    if (vecUnit(y)) return frame;
    return {x, y, vecCross(x, y), frame.origin};
}

}    // namespace

CutKey::CutKey(const Geometry& first, std::span<const Geometry* const> tools, BooleanType type)
    : numbers_{static_cast<int>(type)} {
    addSolid(first);
    frame_ = findFrame(points_);
    std::vector<const Face*> appearances;    // the first face with each appearance
    const auto addAppearance = [&](const Geometry& solid) {
        for (const Face& face : solid.faces()) {
            const auto appearance =
                std::ranges::find_if(appearances, [&](const Face* other) { return haveSameAppearance(face, *other); });
            numbers_.push_back(static_cast<int>(appearance - appearances.begin()));
            if (appearance == appearances.end()) appearances.push_back(&face);
        }
    };
    addAppearance(first);
    for (const Geometry* tool : tools) addSolid(*tool), addAppearance(*tool);
    const Trf toFrame = frame_.getInverse();
    for (XYZ& point : points_) point = toFrame.point(point);
}

void CutKey::addSolid(const Geometry& solid) {
    const auto addNumber = [&](auto number) { numbers_.push_back(static_cast<int>(number)); };
    for (const std::size_t size : {solid.points().size(), solid.edges().size(), solid.faces().size()}) addNumber(size);
    points_.insert(points_.end(), solid.points().begin(), solid.points().end());
    for (const Edge& edge : solid.edges()) {
        addNumber(edge.getEndNumber(0)), addNumber(edge.getEndNumber(1)), addNumber(edge.isLine());
        if (edge.isLine()) continue;
        const std::vector<XYZ> points = edge.getEdgePntXyz();
        addNumber(points.size());
        points_.insert(points_.end(), points.begin(), points.end());
    }
    for (const Face& face : solid.faces()) {
        addNumber(face.numLoops()), addNumber(face.isReversed()), addNumber(face.isPlanar());
        for (int i = 0; i < face.numLoops(); ++i) {
            const EdgeLoop& loop = face.getLoop(i);
            addNumber(loop.numEdges());
            for (int e = 0; e < loop.numEdges(); ++e)
                addNumber(&loop.getEdge(e) - solid.edges().data()), addNumber(loop.isReversed(e));
        }
        if (face.isPlanar()) continue;
        // Surfaces with the same edges may bulge differently.
        const auto& [low, high] = face.getEnvelope();
        for (const double u : {0.25, 0.5, 0.75})
            for (const double v : {0.25, 0.5, 0.75}) {
                const UV at{low.u + u * (high.u - low.u), low.v + v * (high.v - low.v)};
                points_.push_back(face.getSurface().evaluate(at).point);
            }
    }
}

bool CutKey::matches(const CutKey& other) const {
    return numbers_ == other.numbers_ && std::ranges::equal(points_, other.points_, [](const XYZ& a, const XYZ& b) {
               return vecDist(a, b) <= kPointTolerance;
           });
}

namespace {

class CutCache {
public:
    std::optional<CachedCut> find(const CutKey& key, std::chrono::microseconds limit) {
        const std::lock_guard lock(mutex_);
        const auto found = std::ranges::find_if(cuts_, [&](const Entry& entry) {
            return (entry.cut.err != kSolidTookTooLong || limit <= entry.cut.limit) && entry.key.matches(key);
        });
        return found == cuts_.end() ? std::nullopt : std::optional(found->cut);
    }

    void add(CutKey key, CachedCut cut) {
        constexpr std::size_t kMaxMemory = 64 << 20;
        const std::size_t memory = sizeof(Entry) + key.getMemory() + (cut.result ? estimateMemory(*cut.result) : 0);
        const std::lock_guard lock(mutex_);
        cuts_.push_back({std::move(key), std::move(cut), memory});
        memory_ += memory;
        for (; memory_ > kMaxMemory; cuts_.pop_front()) memory_ -= cuts_.front().memory;
    }

private:
    struct Entry {
        CutKey key;
        CachedCut cut;
        std::size_t memory;
    };

    static std::size_t estimateMemory(const Geometry& solid) {
        constexpr std::size_t kBytesPerCurve = 300;
        return solid.faces().size() * (sizeof(Face) + sizeof(EdgeLoop)) + solid.points().size() * sizeof(XYZ) +
               solid.edges().size() * (sizeof(Edge) + 2 * sizeof(EdgeUse)) +
               std::ranges::count_if(solid.edges(), [](const Edge& edge) { return !edge.isLine(); }) * kBytesPerCurve;
    }

    std::mutex mutex_;
    std::deque<Entry> cuts_;
    std::size_t memory_ = 0;
};

CutCache& getCutCache() {
    static CutCache cache;
    return cache;
}

}    // namespace

std::optional<CachedCut> findCachedCut(const CutKey& key, std::chrono::microseconds limit) {
    return getCutCache().find(key, limit);
}
void addToCutCache(CutKey key, CachedCut cut) { getCutCache().add(std::move(key), std::move(cut)); }
