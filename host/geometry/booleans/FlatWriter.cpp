// Adds a FlatSolid to a Geometry, and connects its faces at their edges.
#include <algorithm>

#include "host/geometry/booleans/FlatCleaner.h"
#include "host/geometry/solids/ShellFaces.h"

namespace {

class FlatWriter {
public:
    FlatWriter(const FlatSolid& solid, const PointPool& points)
        : solid_(solid), points_(points), sides_(listSides(solid)) {}

    bool canBuild() const { return areAllEdgesBalanced(sides_); }

    void build(Geometry& geometry) {
        GeometryBuilder builder(geometry);
        builder.reserve(solid_.corners.size() / 2, sides_.size() / 2, solid_.faces.size(), solid_.loopStarts.size());
        std::vector<int> pointNumbers(points_.size(), -1);
        for (int corner : solid_.corners)
            if (pointNumbers[corner] < 0) pointNumbers[corner] = builder.addPoint(points_[corner]);
        for (EdgeSide& side : sides_) side.low = pointNumbers[side.low], side.high = pointNumbers[side.high];
        const std::vector<EdgeUse> edges = makeEdges(
            sides_, [&](std::int32_t face) { return solid_.faces[face].normal; }, builder);
        for (const FlatFace& face : solid_.faces) {
            builder.beginFaceLike(*face.source, findPlane(face));
            for (int l = face.firstLoop; l < face.endLoop; ++l) {
                const std::span<const int> loop = solid_.getLoop(l);
                const bool isOuter =
                    face.endLoop - face.firstLoop == 1 || vecDot(findTwiceArea(loop, points_), face.normal) > 0;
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

    const FlatSolid& solid_;
    const PointPool& points_;
    std::vector<EdgeSide> sides_;
};

}    // namespace

Err writeFlatSolid(FlatSolid& solid, const PointPool& points, Geometry& geometry) {
    if (Err err = cleanFlatSolid(solid, points)) return err;
    FlatWriter writer(solid, points);
    if (!writer.canBuild()) return 1;
    if (!solid.faces.empty()) writer.build(geometry);    // there are none if nothing is left, or only thin parts
    return 0;
}
