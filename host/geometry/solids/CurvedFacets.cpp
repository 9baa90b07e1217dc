// Curved faces are triangulated in the parameters of their surface. If a face is curved in both directions, a grid of
// inner points is added. These are closer to each other in the direction in which the surface bends more.
#include "host/geometry/solids/CurvedFacets.h"

#include <algorithm>
#include <limits>

#include "host/geometry/curves/ExtrudedSurf.h"
#include "host/geometry/polygons/Delaunay.h"

// Whether u must be adjusted by full turns to be continuous, as around a round or elliptical cylinder. On surfaces of
// revolution it needn't, because their faces never cross angle 0.
static bool hasPeriodicU(const Surface& surface) {
    const auto* extruded = dynamic_cast<const ExtrudedSurf*>(&surface);
    return surface.getType() == SurfaceType::Cylinder ||
           (extruded && dynamic_cast<const GConic*>(&extruded->getCurve()));
}

std::vector<UV> unrollRing(const Surface& surface, std::span<const XYZ> ring, double nearAngle) {
    constexpr double kUnknown = std::numeric_limits<double>::quiet_NaN();
    const bool isPeriodic = hasPeriodicU(surface);
    std::vector<UV> unrolled;
    unrolled.reserve(ring.size());
    for (const XYZ& p : ring) {
        UV params{kUnknown, 0};
        (void)surface.projectPntToSurf(p, params);    // u stays NaN at a pole, which has no angle
        if (isPeriodic && !std::isnan(nearAngle)) params.u = putInRange(params.u, nearAngle, 2 * kPi);
        nearAngle = params.u;
        unrolled.push_back(params);
    }
    return unrolled;
}

namespace {

class CurvedFaceter {
public:
    CurvedFaceter(const Face& face, std::vector<XYZ>& points, const TessEpsCntrl& control)
        : face_(face), surface_(face.getSurface()), control_(control), points_(points) {}

    Err run(std::span<const std::int32_t> pointNumbers, std::span<const std::int32_t> ringEnds,
            std::vector<Triangle>& triangles) {
        const Envelope& extent = face_.getEnvelope();
        const UV size = extent.getDimensions();
        if (!(size.u > 0) || !(size.v > 0)) return 1;
        // The face is divided into pieces that are flat enough, and both parameters are measured in these pieces. So
        // the surface's own scale doesn't matter, and triangles are longer in directions in which the surface is
        // straight. The bend is measured in three places, because it varies: along the top of a torus, all normals are
        // parallel.
        int piecesU = 1, piecesV = 1;
        for (double fraction : {0., 0.5, 1.}) {
            const UV at{extent.min.u + size.u * fraction, extent.min.v + size.v * fraction};
            piecesU = std::max(piecesU, countPieces({extent.min.u, at.v}, {extent.max.u, at.v}));
            piecesV = std::max(piecesV, countPieces({at.u, extent.min.v}, {at.u, extent.max.v}));
        }
        scale_ = {piecesU / size.u * (face_.isReversed() ? -1 : 1), piecesV / size.v};

        std::int32_t begin = 0;
        for (std::int32_t end : ringEnds) {
            addRing(pointNumbers.subspan(begin, end - begin));
            begin = end;
        }
        if (piecesU > 1 && piecesV > 1) addInnerPoints(piecesU, piecesV);
        std::vector<Triangle> flatTriangles;
        if (triangulatePoints(positions_, boundaries_, flatTriangles)) return 1;
        for (const Triangle& t : flatTriangles) {
            const Triangle triangle{pointNumbers_[t[0]], pointNumbers_[t[1]], pointNumbers_[t[2]]};
            // A pole is a single point with several parameters, so some triangles have no area.
            if (triangle[0] != triangle[1] && triangle[1] != triangle[2] && triangle[2] != triangle[0])
                triangles.push_back(triangle);
        }
        return 0;
    }

private:
    // Returns how many straight pieces an edge between two points of the surface would need.
    int countPieces(UV from, UV to) const {
        constexpr int kSamples = 8;
        SurfacePoint before = surface_.evaluate(from);
        double bend = 0, length = 0;
        for (int i = 1; i <= kSamples; ++i) {
            const double fraction = static_cast<double>(i) / kSamples;
            const SurfacePoint next =
                surface_.evaluate({from.u + (to.u - from.u) * fraction, from.v + (to.v - from.v) * fraction});
            bend += vecAngle(before.normal, next.normal);
            length += vecDist(before.point, next.point);
            before = next;
        }
        const double pieces =
            std::max(bend / control_.maxAngle, std::sqrt(bend * length / (8 * control_.maxDeviation)));
        return std::clamp(static_cast<int>(std::ceil(pieces - 1e-6)), 1, 256);
    }

    // Converts parameters of the surface to a position in the plane in which the face is triangulated. The pieces into
    // which the surface is divided have length 1 there, along both axes.
    UV toPosition(UV params) const { return {params.u * scale_.u, params.v * scale_.v}; }

    void addPosition(std::int32_t number, UV params) {
        boundaries_.back().push_back(static_cast<std::int32_t>(positions_.size()));
        positions_.push_back(toPosition(params));
        pointNumbers_.push_back(number);
    }

    void addRing(std::span<const std::int32_t> ring) {
        std::vector<XYZ> points;
        for (std::int32_t number : ring) points.push_back(points_[number]);
        const std::vector<UV> params = unrollRing(surface_, points, face_.getEnvelope().getCenter().u);
        boundaries_.emplace_back();
        const std::size_t count = ring.size();
        for (std::size_t i = 0; i < count; ++i) {
            if (!std::isnan(params[i].u)) {
                addPosition(ring[i], params[i]);
                continue;
            }
            const double before = params[(i + count - 1) % count].u, after = params[(i + 1) % count].u;
            if (!std::isnan(before) && !std::isnan(after)) addPole(ring[i], params[i].v, before, after);
            else if (!std::isnan(before) || !std::isnan(after))
                addPosition(ring[i], {std::fmin(before, after), params[i].v});
        }
    }

    // Adds a pole, which the boundary reaches at one angle and leaves at another. The angles between are added, too:
    // without them, triangles at the pole would lie far from the surface.
    void addPole(std::int32_t number, double v, double from, double to) {
        const int pieces = std::max(1, static_cast<int>(std::ceil(std::abs((to - from) * scale_.u))));
        for (int i = 0; i <= pieces; ++i) addPosition(number, {from + (to - from) * i / pieces, v});
    }

    // Adds a grid of inner points, but not so close to the boundary that triangles become thin.
    void addInnerPoints(int piecesU, int piecesV) {
        const UV corner = toPosition(face_.getEnvelope().min);
        const double sign = face_.isReversed() ? -1 : 1;
        constexpr double kMinDistance = 0.4;
        for (int i = 1; i < piecesU; ++i) {
            const double u = corner.u + sign * i;
            const std::vector<double> nearbyCrossings[] = {findCrossings(u), findCrossings(u - kMinDistance),
                                                           findCrossings(u + kMinDistance)};
            for (int j = 1; j < piecesV; ++j) {
                const double v = corner.v + j;
                if (!std::all_of(std::begin(nearbyCrossings), std::end(nearbyCrossings),
                                 [&](const auto& crossings) { return isWithin(v, crossings, kMinDistance); }))
                    continue;
                positions_.push_back({u, v});
                pointNumbers_.push_back(static_cast<std::int32_t>(points_.size()));
                points_.push_back(surface_.evaluate({u / scale_.u, v / scale_.v}).point);
            }
        }
    }

    // Returns where the boundaries cross a line of constant u.
    std::vector<double> findCrossings(double u) const {
        std::vector<double> crossings;
        for (const std::vector<std::int32_t>& boundary : boundaries_)
            for (std::size_t i = 0; i < boundary.size(); ++i) {
                const UV a = positions_[boundary[i]], b = positions_[boundary[(i + 1) % boundary.size()]];
                if ((a.u <= u) != (b.u <= u)) crossings.push_back(a.v + (b.v - a.v) * (u - a.u) / (b.u - a.u));
            }
        std::sort(crossings.begin(), crossings.end());
        return crossings;
    }

    static bool isWithin(double v, const std::vector<double>& crossings, double margin) {
        for (std::size_t i = 1; i < crossings.size(); i += 2)
            if (v > crossings[i - 1] + margin && v < crossings[i] - margin) return true;
        return false;
    }

    const Face& face_;
    const Surface& surface_;
    const TessEpsCntrl& control_;
    std::vector<XYZ>& points_;
    UV scale_;    // from the surface's parameters to positions; mirrored for a reversed face
    std::vector<UV> positions_;
    std::vector<std::int32_t> pointNumbers_;    // for each position: the index in points_
    std::vector<std::vector<std::int32_t>> boundaries_;
};

}    // namespace

Err triangulateCurved(const Face& face, std::span<const std::int32_t> pointNumbers,
                      std::span<const std::int32_t> ringEnds, std::vector<XYZ>& points,
                      std::vector<Triangle>& triangles, const TessEpsCntrl& control) {
    return CurvedFaceter(face, points, control).run(pointNumbers, ringEnds, triangles);
}
