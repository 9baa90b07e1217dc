// Joins flat faces at their edges.
#include <algorithm>

#include "host/geometry/booleans/FlatCleaner.h"
#include "host/geometry/booleans/FlatEdges.h"
#include "host/geometry/solids/GeometryBuilder.h"

namespace {

class FlatWriter {
public:
    FlatWriter(const FlatSolid& solid, const PointPool& points) : solid_(solid), points_(points) { edges_.collect(solid); }

    bool canBuild() const { return edges_.areClosed(); }

    void build(Geometry& geometry) const {
        GeometryBuilder builder(geometry);
        builder.reserve(solid_.corners.size() / 2, edges_.getUses().size() / 2, solid_.faces.size(), solid_.loopStarts.size());
        std::vector<int> numbers(points_.size(), -1);
        for (int corner : solid_.corners)
            if (numbers[corner] < 0) numbers[corner] = builder.addPoint(points_[corner]);
        std::vector<EdgeUse> edges(solid_.corners.size());
        edges_.forEach([&](std::span<const FlatEdgeUse> uses) {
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

private:
    Plane findPlane(const FlatFace& face) const {
        XYZ x = face.source->getPlane().getXVec();
        x -= face.normal * vecDot(x, face.normal);
        if (vecUnit(x)) x = vecAnyNormalTo(face.normal);
        return {x, vecCross(face.normal, x), face.normal, points_[solid_.getLoop(face.firstLoop)[0]]};
    }

    // Solids may touch along an edge, which is then two edges: the faces that enclose the same piece belong together.
    std::vector<std::pair<const FlatEdgeUse*, const FlatEdgeUse*>> pairUp(std::span<const FlatEdgeUse> uses) const {
        if (uses.size() == 2) return {uses[0].isForward ? std::pair(&uses[0], &uses[1]) : std::pair(&uses[1], &uses[0])};
        const XYZ along = vecNormalized(points_[uses[0].high] - points_[uses[0].low]);
        const XYZ x = vecAnyNormalTo(along), y = vecCross(along, x);
        std::vector<std::pair<double, const FlatEdgeUse*>> around;
        for (const FlatEdgeUse& use : uses) {
            const XYZ into = vecCross(solid_.faces[use.face].normal, use.isForward ? along : -along);
            around.emplace_back(std::atan2(vecDot(into, y), vecDot(into, x)), &use);
        }
        std::sort(around.begin(), around.end());
        // Counter-clockwise, the inside begins at a face that runs back and ends at one that runs forward.
        std::vector<std::pair<const FlatEdgeUse*, const FlatEdgeUse*>> pairs;
        std::vector<const FlatEdgeUse*> waiting;
        for (std::size_t i = 0; i < 2 * around.size() && pairs.size() < uses.size() / 2; ++i) {
            const FlatEdgeUse* use = around[i % around.size()].second;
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

    const FlatSolid& solid_;
    const PointPool& points_;
    FlatEdges edges_;
};

}  // namespace

Err writeFlatSolid(FlatSolid& solid, const PointPool& points, Geometry& geometry) {
    if (Err err = cleanFlatSolid(solid, points)) return err;
    const FlatWriter writer(solid, points);
    if (!writer.canBuild()) return 1;
    Geometry written;    // empty when the solid was thinner than a vertex
    if (!solid.faces.empty()) writer.build(written);
    geometry = written;
    return 0;
}
