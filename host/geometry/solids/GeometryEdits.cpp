// Moving a geometry, adding planar faces to it and joining their free edges.
#include <algorithm>
#include <map>

#include "host/geometry/solids/GeometryBuilder.h"

Err Geometry::transform(const Trf& trf) {
    const double det = trf.determinant();
    if (Trf inverse = trf; !std::isfinite(det) || !vecIsFinite(trf.origin) || inverse.invert()) return 1;
    const double volume = volume_ < 0 ? -1 : volume_ * std::abs(det);

    std::vector<EdgeCurve> curves;
    for (const EdgeCurve& curve : curves_) {
        EdgeCurve& moved = curves.emplace_back(curve.curve->transformed(trf), curve.between);
        if (!moved.curve) return 1;
        for (XYZ& p : moved.between) p = trf.point(p);
    }
    curves_ = std::move(curves);
    for (XYZ& p : points_) p = trf.point(p);
    transformFaces(trf);
    changed();
    volume_ = volume;
    return 0;
}

void Geometry::transformFaces(const Trf& trf) {
    struct Probe { XYZ point, outwards; };
    std::vector<Probe> probes;
    for (Face& face : faces_) {
        probes.push_back(face.isPlanar() ? Probe{} : Probe{trf.point(face.evaluateAtCenterOfEnvelope().point), trf.vector(face.getOutwardNormal())});
        if (face.isPlanar()) face.plane_ = face.plane_.transformedPlane(trf);
        else face.surface_ = face.surface_->transformed(trf);
    }
    // A mirror makes loops run the wrong way round.
    if (trf.determinant() < 0) flipOrientation();
    for (std::size_t i = 0; i < faces_.size(); ++i) {
        Face& face = faces_[i];
        GeometryBuilder::setEnvelope(face);
        // What points out of a solid still does after a transform; the surface's own normal may have turned.
        UV at;
        if (!face.isPlanar() && face.surface_->projectPntToSurf(probes[i].point, at) == 0)
            face.reversed_ = vecDot(face.surface_->evaluate(at).normal, probes[i].outwards) < 0;
    }
}

Face* Geometry::addFace(std::span<const CurveLoop> loops, const Plane& plane, const FaceHist& hist) {
    std::vector<CurveLoop> ready;
    for (const CurveLoop& loop : loops) {
        if (!loop.isValid() || loop.isOpen()) return nullptr;
        for (const GCurve& curve : loop)
            if (distPointToPlane(curve.getEnd(0), plane) > kVertexTolerance) return nullptr;
        ready.push_back(loop);
        if (loop.isCCW(plane.getNorm()) != (&loop == &loops[0])) ready.back().flip();
    }
    if (ready.empty()) return nullptr;

    GeometryBuilder builder(*this);
    std::vector<std::vector<EdgeUse>> uses;
    for (const CurveLoop& loop : ready) {
        std::vector<EdgeUse>& around = uses.emplace_back();
        const int first = static_cast<int>(points_.size()), count = loop.numCurves();
        for (const GCurve& curve : loop) builder.addPoint(curve.getEnd(0));
        for (int i = 0; i < count; ++i) {
            const int from = first + i, to = first + (i + 1) % count;
            around.push_back({loop[i].curveType() == CurveType::Line ? builder.addEdge(from, to)
                                                                     : builder.addEdge(from, to, loop[i].copy())});
        }
    }
    builder.beginFace(plane, hist);
    for (const std::vector<EdgeUse>& around : uses) builder.addLoop(around, &around == &uses.front());
    builder.finish();
    return &faces_.back();
}

// --- sewing ----------------------------------------------------------------------------------------------

namespace {

// Numbers places so that points within the tolerance get one number. A point looks into the cells around it, because
// its partner may lie just beyond a cell's border.
class PlaceFinder {
public:
    explicit PlaceFinder(double tolerance) : tolerance_(tolerance) {}

    int numberOf(const XYZ& p) {
        const auto cell = [&](double x) { return static_cast<long long>(std::floor(x / (2 * tolerance_))); };
        const long long x = cell(p.x), y = cell(p.y), z = cell(p.z);
        for (long long i = x - 1; i <= x + 1; ++i)
            for (long long j = y - 1; j <= y + 1; ++j)
                for (long long k = z - 1; k <= z + 1; ++k)
                    if (const auto known = cells_.find({i, j, k}); known != cells_.end())
                        for (int number : known->second)
                            if (vecDist(places_[number], p) <= tolerance_) return number;
        places_.push_back(p);
        cells_[{x, y, z}].push_back(static_cast<int>(places_.size()) - 1);
        return static_cast<int>(places_.size()) - 1;
    }
    std::vector<XYZ>& places() { return places_; }

private:
    const double tolerance_;
    std::vector<XYZ> places_;
    std::map<std::array<long long, 3>, std::vector<int>> cells_;
};

}  // namespace

int Geometry::sewOpenEdges(double tolerance) {
    PlaceFinder finder(tolerance);
    std::vector<std::int32_t> number;
    for (const XYZ& p : points_) number.push_back(finder.numberOf(p));
    for (Edge& edge : edges_)
        for (std::int32_t& point : edge.points_) point = number[point];
    points_ = std::move(finder.places());

    // A free edge waits under its two ends for one that another face runs through the other way. Arcs and the line
    // between their ends share the ends, so the middles have to meet too.
    const auto middle = [&](const Edge& edge) {
        if (edge.curve_ < 0) return (points_[edge.points_[0]] + points_[edge.points_[1]]) * 0.5;
        return curves_[edge.curve_].curve->evaluate(0.5, true).point;
    };
    std::multimap<std::pair<std::int32_t, std::int32_t>, std::int32_t> waiting;
    std::vector<std::int32_t> becomes(edges_.size());
    std::vector<bool> turned(edges_.size(), false);
    int free = 0;
    for (std::size_t i = 0; i < edges_.size(); ++i) {
        Edge& edge = edges_[i];
        becomes[i] = static_cast<std::int32_t>(i);
        if ((edge.loops_[0] < 0) == (edge.loops_[1] < 0)) continue;
        const int side = edge.loops_[0] < 0;
        const std::int32_t from = edge.points_[side], to = edge.points_[!side];
        auto [partner, last] = waiting.equal_range({to, from});
        while (partner != last && vecDist(middle(edges_[partner->second]), middle(edge)) > tolerance) ++partner;
        if (partner == last) {
            waiting.emplace(std::pair(from, to), static_cast<std::int32_t>(i));
            ++free;
            continue;
        }
        Edge& kept = edges_[partner->second];
        const int keptSide = kept.loops_[0] < 0;
        kept.loops_[!keptSide] = edge.loops_[side];
        edge.loops_[side] = -1;
        becomes[i] = partner->second;
        turned[i] = side == keptSide;
        waiting.erase(partner);
        --free;
    }
    for (EdgeUse& use : uses_) {
        if (use.edge < 0) continue;
        use.reversed = use.reversed != turned[use.edge];
        use.edge = becomes[use.edge];
    }
    removeUnusedEdges();
    changed();
    return free;
}
