#include "host/elements/holes/ThroughOpenings.h"

#include <algorithm>

#include "host/document/display/GGroup.h"

Range getDistanceRange(std::span<const XYZ> points, const Plane& plane) {
    Range range = kEmptyRange;
    for (const XYZ& point : points) range.add(plane.signedDistance(point));
    return range;
}

bool coverTogether(std::vector<Range> pieces, const Range& wall) {
    std::ranges::sort(pieces, {}, &Range::from);
    double reached = wall.from;
    for (const Range& piece : pieces)
        if (piece.from <= reached + kVertexTolerance) reached = std::max(reached, piece.to);
    return reached >= wall.to - kVertexTolerance;
}

namespace {

// The positions at which a line enters the solids, and those at which it leaves them.
struct Crossings {
    std::vector<double> entries, exits;

    Crossings(const GRep& body, const XYZ& origin, const XYZ& direction) {
        forEachNode(body, [&](const GNode& node, const Trf& trf) {
            const auto* const solid = dynamic_cast<const Geometry*>(&node);
            if (!solid) return;
            const FacetedTopology& facets = solid->getFacets();
            for (const Triangle& triangle : facets.triangles) {
                const auto getCorner = [&](int i) { return trf.point(facets.points[triangle[i]]) - origin; };
                const XYZ a = getCorner(0), b = getCorner(1), c = getCorner(2);
                // Signed areas between the line and each edge, seen along the line. If their signs differ, the line
                // misses the triangle.
                const double edgeAreas[] = {vecDot(direction, vecCross(a, b)), vecDot(direction, vecCross(b, c)),
                                            vecDot(direction, vecCross(c, a))};
                const double projectedArea =
                    (edgeAreas[0] + edgeAreas[1] + edgeAreas[2]) * (trf.determinant() < 0 ? -1 : 1);
                const bool isMissed =
                    std::ranges::min(edgeAreas) < -kTolerance && std::ranges::max(edgeAreas) > kTolerance;
                if (isMissed || std::abs(projectedArea) < kTolerance) continue;
                (projectedArea < 0 ? entries : exits)
                    .push_back(vecDot(vecCross(b - a, c - a), a) / (edgeAreas[0] + edgeAreas[1] + edgeAreas[2]));
            }
        });
    }
};

// Returns the parts of a line inside the solids. Layers that touch count as one wall.
std::vector<Range> findWalls(const GRep& body, const XYZ& origin, const XYZ& direction) {
    const Crossings crossings(body, origin, direction);
    std::vector<Range> layers, walls;
    for (const double start : crossings.entries) {
        double end = HUGE_VAL;
        for (const double exitPosition : crossings.exits)
            if (exitPosition > start) end = std::min(end, exitPosition);
        if (end != HUGE_VAL) layers.push_back({start, end});
    }
    std::ranges::sort(layers, {}, &Range::from);
    for (const Range& layer : layers)
        if (!walls.empty() && layer.from <= walls.back().to + kVertexTolerance) walls.back().add(layer.to);
        else walls.push_back(layer);
    return walls;
}

// Returns the wall around a position on the line, not those behind it: a component may be a whole ring of walls.
std::optional<Range> findWallAround(const GRep& body, const XYZ& origin, const XYZ& direction, double position) {
    for (const Range& wall : findWalls(body, origin, direction))
        if (wall.covers({position, position})) return wall;
    return {};
}

Range getRangeAlong(const HostCut& cut, const XYZ& direction) {
    return getDistanceRange(cut.getPoints(), Plane(direction, cut.getExtent().getCenter()));
}

}    // namespace

void extendThroughWallAt(HostCut& cut, const GRep& body, const XYZ& point) {
    const XYZ centre = cut.loop->getBBox().getCenter();
    std::vector<XYZ> probes = cut.loop->tessellate();
    for (XYZ& probe : probes) probe += (centre - probe) * 0.01;
    probes.push_back(centre);
    double from = 0, to = cut.depth;
    for (const XYZ& probe : probes) {
        const std::optional<Range> wall =
            findWallAround(body, probe, cut.direction, vecDot(point - probe, cut.direction));
        if (wall) from = std::min(from, wall->from - kExtraDepth), to = std::max(to, wall->to + kExtraDepth);
    }
    cut.setRange(from, to);
}

// Tries all axes, because openings may be drawn in elevation or in plan. Looks for walls along a whole line, because
// the middle of an opening may lie outside the wall.
XYZ findDirectionThrough(const HostCut& cut, const GRep& body, const Trf& axes) {
    std::vector<XYZ> directions{axes.x, axes.y, axes.z};
    if (cut.loop) directions.push_back(cut.direction);
    XYZ bestDirection;
    double smallestThickness = HUGE_VAL;
    for (const XYZ& axis : directions) {
        const XYZ direction = vecNormalized(axis);
        const Range cutRange = getRangeAlong(cut, direction);
        for (const Range& wall : findWalls(body, cut.getExtent().getCenter(), direction))
            if (wall.to - wall.from < smallestThickness && cutRange.covers(wall))
                bestDirection = direction, smallestThickness = wall.to - wall.from;
    }
    return bestDirection;
}

Range getRangeInBody(const HostCut& cut, const GRep& body) {
    Range range = kEmptyRange;
    const XYZ start = cut.getExtent().getCenter() - cut.direction * (cut.depth / 2);
    for (const Range& wall : findWalls(body, start, cut.direction))
        if (wall.to > 0 && wall.from < cut.depth)
            range.add(std::max(wall.from, 0.)), range.add(std::min(wall.to, cut.depth));
    return range;
}

void extendThrough(HostCut& cut, const GRep& body, const XYZ& direction) {
    const XYZ middle = cut.getExtent().getCenter();
    const std::optional<Range> wall = findWallAround(body, middle, direction, 0);
    const Range cutRange = getRangeAlong(cut, direction);
    if (!wall || cutRange.covers(*wall)) return;
    cut.stretch(Plane(direction, middle), cutRange,
                {std::min(cutRange.from, wall->from - kExtraDepth), std::max(cutRange.to, wall->to + kExtraDepth)});
}
