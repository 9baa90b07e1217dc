// Points are added in the order of a sweep, each connected to the hull edges that it sees. Edges are flipped until no
// triangle's circumcircle contains another point. Then the boundaries are inserted: triangles that a side crosses are
// replaced by others on either side of it.
//
// First, points are rounded to a grid too fine to notice, but coarse enough for exact integer arithmetic. With
// floating-point numbers, tests of nearly equal cases could contradict each other, and the flipping might never end.
#include "host/geometry/polygons/Delaunay.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace {

using Int128 = __int128;

struct GridPoint {
    std::int64_t x = 0, y = 0;
    friend auto operator<=>(const GridPoint&, const GridPoint&) = default;
};

// Returns a positive number if c lies to the left of a -> b. This can't overflow, because the grid has at most 2^28
// cells in each direction.
std::int64_t getTurn(const GridPoint& a, const GridPoint& b, const GridPoint& c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

// Whether d lies inside the circle through a, b and c, which run counter-clockwise.
bool isInCircle(const GridPoint& a, const GridPoint& b, const GridPoint& c, const GridPoint& d) {
    const auto lift = [&d](const GridPoint& p) {
        return Int128((p.x - d.x) * (p.x - d.x) + (p.y - d.y) * (p.y - d.y));
    };
    return lift(a) * getTurn(d, b, c) + lift(b) * getTurn(d, c, a) + lift(c) * getTurn(d, a, b) > 0;
}

// Returns the position along the sweep. Surveys are often grids. If they were swept column by column, the first point
// of a column would see the whole previous one, and each point would cause thousands of flips. So the sweep is oblique,
// with a slope that fits no grid: the ratio of two consecutive Fibonacci numbers.
std::int64_t getSweepPosition(const GridPoint& p) { return 832'040 * p.x + 514'229 * p.y; }

// Rounds the points to a grid of 2^28 cells along the longer side of their bounding box.
std::vector<GridPoint> toGrid(std::span<const UV> points) {
    UV low = points[0], high = points[0];
    for (const UV& p : points) {
        low = {std::min(low.u, p.u), std::min(low.v, p.v)};
        high = {std::max(high.u, p.u), std::max(high.v, p.v)};
    }
    constexpr double kCells = 1 << 28;
    const double size = std::max(high.u - low.u, high.v - low.v), scale = size > 0 ? kCells / size : 1;
    std::vector<GridPoint> grid;
    for (const UV& p : points)
        grid.push_back({std::llround((p.u - low.u) * scale), std::llround((p.v - low.v) * scale)});
    return grid;
}

// A mesh of triangles. Edge e belongs to triangle e / 3 and runs from start_[e] to start_[next(e)]. twin_[e] is the
// same edge in the adjacent triangle, or -1 on the hull.
class Mesh {
public:
    explicit Mesh(std::vector<GridPoint> points) : points_(std::move(points)) {}

    // Triangulates the points. Returns false if they are collinear.
    bool build();
    // Inserts a side of a boundary, or a line that encloses nothing. Returns false if it crosses another one.
    bool forceEdge(int from, int to, bool isBoundary);
    // Appends the triangles inside the boundaries or, without boundaries, all triangles. Returns false if none was
    // appended.
    bool appendInside(std::vector<Triangle>& triangles) const;

private:
    static int next(int e) { return e % 3 == 2 ? e - 2 : e + 1; }
    static int previous(int e) { return e % 3 == 0 ? e + 2 : e - 1; }
    int end(int e) const { return start_[next(e)]; }
    int apex(int e) const { return start_[previous(e)]; }
    std::int64_t getTurnAt(int a, int b, int c) const { return getTurn(points_[a], points_[b], points_[c]); }

    int addTriangle(int a, int b, int c);
    void link(int e, int f);
    void joinToHull(int point);
    void flip(int e);
    void flipUntilDelaunay(std::vector<int> edges);
    int findFirstCrossing(int from, int to, int& hitPoint) const;
    bool retriangulate(const std::vector<int>& left, const std::vector<int>& right, std::vector<int> slots);

    std::vector<GridPoint> points_;
    std::vector<int> start_, twin_;
    std::vector<int> edgeAt_;    // any edge that starts at the point
    // For each point on the hull: the next and the previous one, counter-clockwise, and the edge to the next one.
    std::vector<int> hullNext_, hullPrevious_, hullEdge_;
    std::map<std::pair<int, int>, int> fixedEdges_;    // edges that must stay, and how many boundaries run along each
    bool hasBoundaries_ = false;
};

int Mesh::addTriangle(int a, int b, int c) {
    const int e = static_cast<int>(start_.size());
    for (int point : {a, b, c}) {
        edgeAt_[point] = static_cast<int>(start_.size());
        start_.push_back(point);
        twin_.push_back(-1);
    }
    return e;
}

void Mesh::link(int e, int f) {
    twin_[e] = f;
    if (f >= 0) twin_[f] = e;
}

bool Mesh::build() {
    std::vector<int> order(points_.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [this](int i) { return std::pair(getSweepPosition(points_[i]), points_[i]); });
    order.erase(std::unique(order.begin(), order.end(), [this](int a, int b) { return points_[a] == points_[b]; }),
                order.end());

    for (std::vector<int>* table : {&edgeAt_, &hullNext_, &hullPrevious_, &hullEdge_})
        table->assign(points_.size(), -1);
    // The first points may be collinear. They form a fan of triangles with the first point that isn't on their line.
    std::size_t numCollinear = 2;
    while (numCollinear < order.size() && getTurnAt(order[0], order[1], order[numCollinear]) == 0) ++numCollinear;
    if (numCollinear >= order.size()) return false;
    const int tip = order[numCollinear];
    std::vector<int> collinearPoints(order.begin(), order.begin() + static_cast<std::ptrdiff_t>(numCollinear));
    if (getTurnAt(collinearPoints[0], collinearPoints[1], tip) < 0)
        std::reverse(collinearPoints.begin(), collinearPoints.end());
    const auto setHull = [this](int from, int to, int edge) {
        hullNext_[from] = to;
        hullPrevious_[to] = from;
        hullEdge_[from] = edge;
    };
    int openEdge = -1;    // the edge between the latest triangle and the next
    for (std::size_t i = 0; i + 1 < numCollinear; ++i) {
        const int e = addTriangle(collinearPoints[i], collinearPoints[i + 1], tip);
        link(e + 2, openEdge);
        if (i == 0) setHull(tip, collinearPoints[0], e + 2);
        setHull(collinearPoints[i], collinearPoints[i + 1], e);
        openEdge = e + 1;
    }
    setHull(collinearPoints.back(), tip, openEdge);
    for (std::size_t i = numCollinear + 1; i < order.size(); ++i) {
        // The previous point, the farthest along the sweep so far, lies on the hull and is visible from the new one.
        const int visiblePoint = order[i - 1];
        hullNext_[order[i]] = visiblePoint;
        joinToHull(order[i]);
    }
    return true;
}

// Connects a new point to all hull edges that it sees. `hullNext_[point]` must be one of their ends.
void Mesh::joinToHull(int point) {
    int firstVisible = hullNext_[point], lastVisible = firstVisible;
    while (getTurnAt(hullPrevious_[firstVisible], firstVisible, point) < 0) firstVisible = hullPrevious_[firstVisible];
    while (getTurnAt(lastVisible, hullNext_[lastVisible], point) < 0) lastVisible = hullNext_[lastVisible];
    std::vector<int> newEdges;
    int openEdge = -1;    // the edge between the latest triangle and the next
    for (int from = firstVisible; from != lastVisible; from = hullNext_[from]) {
        const int e = addTriangle(hullNext_[from], from, point);
        link(e, hullEdge_[from]);
        if (from == firstVisible) hullEdge_[firstVisible] = e + 1;
        else link(e + 1, openEdge);
        openEdge = e + 2;
        newEdges.push_back(e);
    }
    hullNext_[firstVisible] = point;
    hullPrevious_[point] = firstVisible;
    hullNext_[point] = lastVisible;
    hullPrevious_[lastVisible] = point;
    hullEdge_[point] = openEdge;
    flipUntilDelaunay(std::move(newEdges));
}

// Replaces an edge by the other diagonal of its two triangles.
void Mesh::flip(int e) {
    const int f = twin_[e], a = start_[e], b = start_[f], c = apex(e), d = apex(f);
    const int bc = twin_[next(e)], ca = twin_[previous(e)], ad = twin_[next(f)], db = twin_[previous(f)];
    // The new edge is d -> c, and the triangles are (d, c, a) and (c, d, b).
    const auto setEdge = [this](int edge, int point, int neighbour) {
        start_[edge] = point;
        edgeAt_[point] = edge;
        link(edge, neighbour);
        if (neighbour < 0) hullEdge_[point] = edge;
    };
    start_[e] = d;
    start_[f] = c;
    setEdge(next(e), c, ca);
    setEdge(previous(e), a, ad);
    setEdge(next(f), d, db);
    setEdge(previous(f), b, bc);
    link(e, f);
}

// Flips these edges, and then their neighbours, until no circumcircle contains another point.
void Mesh::flipUntilDelaunay(std::vector<int> edges) {
    while (!edges.empty()) {
        const int e = edges.back(), f = twin_[e];
        edges.pop_back();
        if (f < 0 || !isInCircle(points_[start_[e]], points_[end(e)], points_[apex(e)], points_[apex(f)])) continue;
        flip(e);
        edges.insert(edges.end(), {next(e), previous(e), next(f), previous(f)});
    }
}

// --- boundaries ------------------------------------------------------------------------------------------

// Returns the first edge that the segment crosses or, if it meets a point first, -1 and the point in `hitPoint`. Both
// are -1 if it meets neither.
int Mesh::findFirstCrossing(int from, int to, int& hitPoint) const {
    const auto isOnSegment = [&](int p) {
        const GridPoint &a = points_[from], &b = points_[to], &c = points_[p];
        return getTurnAt(from, to, p) == 0 && (b.x - a.x) * (c.x - a.x) + (b.y - a.y) * (c.y - a.y) > 0;
    };
    int e = edgeAt_[from];
    // Start at the hull, if the point is on it, so that the loop below visits all triangles around the point.
    for (int before = twin_[e]; before >= 0 && next(before) != edgeAt_[from]; before = twin_[e]) e = next(before);
    const int first = e;
    do {
        for (int point : {end(e), apex(e)}) {
            if (!isOnSegment(point)) continue;
            hitPoint = point;
            return -1;
        }
        if (getTurnAt(from, to, end(e)) < 0 && getTurnAt(from, to, apex(e)) > 0) return next(e);
        e = twin_[previous(e)];
    } while (e >= 0 && e != first);
    hitPoint = -1;
    return -1;
}

bool Mesh::forceEdge(int from, int to, bool isBoundary) {
    hasBoundaries_ |= isBoundary;
    while (from != to) {
        int hitPoint = -1;
        int e = findFirstCrossing(from, to, hitPoint);
        if (e < 0 && hitPoint < 0) return false;
        if (e >= 0) {
            // Every crossed edge runs from the right of the segment to its left.
            std::vector<int> left{from, end(e)}, right{from, start_[e]}, slots{e / 3 * 3};
            while (hitPoint < 0) {
                const int f = twin_[e];
                if (f < 0 || fixedEdges_.contains(std::minmax(start_[e], end(e)))) return false;
                slots.push_back(f / 3 * 3);
                const int tip = apex(f);
                const std::int64_t side = getTurnAt(from, to, tip);
                if (side == 0) hitPoint = tip;
                else (side > 0 ? left : right).push_back(tip);
                e = side > 0 ? next(f) : previous(f);
            }
            left.push_back(hitPoint);
            right.push_back(hitPoint);
            std::reverse(right.begin(), right.end());
            if (!retriangulate(left, right, std::move(slots))) return false;
        }
        fixedEdges_[std::minmax(from, hitPoint)] += isBoundary;
        from = hitPoint;
    }
    return true;
}

// Replaces triangles by others on both sides of a new edge. `slots` has the first edge of each triangle to be replaced.
// The outlines of the two areas run from one end of the new edge to the other, with the area to the left of the
// straight line between them.
bool Mesh::retriangulate(const std::vector<int>& left, const std::vector<int>& right, std::vector<int> slots) {
    std::sort(slots.begin(), slots.end());
    std::map<std::pair<int, int>, int> futureTwins;    // for the ends of an edge, its future twin
    const auto isReplaced = [&](int edge) { return std::ranges::binary_search(slots, edge / 3 * 3); };
    for (int slot : slots)
        for (int e = slot; e < slot + 3; ++e)
            if (twin_[e] >= 0 && !isReplaced(twin_[e])) futureTwins[{start_[e], end(e)}] = twin_[e];

    const auto writeTriangle = [&](int slot, std::array<int, 3> corners) {
        for (int i = 0; i < 3; ++i) {
            const int e = slot + i, a = corners[i], b = corners[(i + 1) % 3];
            start_[e] = a;
            edgeAt_[a] = e;
            const auto twin = futureTwins.find({a, b});
            link(e, twin == futureTwins.end() ? -1 : twin->second);
            if (twin == futureTwins.end()) futureTwins[{b, a}] = e;
            else futureTwins.erase(twin);
        }
    };
    for (const std::vector<int>* outline : {&left, &right}) {
        std::vector<std::pair<std::size_t, std::size_t>> pieces{{0, outline->size() - 1}};
        while (!pieces.empty()) {
            const auto [first, last] = pieces.back();
            pieces.pop_back();
            if (last - first < 2) continue;
            const int a = (*outline)[first], b = (*outline)[last];
            std::size_t best = first;
            for (std::size_t i = first + 1; i < last; ++i) {
                const int c = (*outline)[i];
                if (getTurnAt(a, b, c) > 0 &&
                    (best == first || isInCircle(points_[a], points_[b], points_[(*outline)[best]], points_[c])))
                    best = i;
            }
            if (best == first || slots.empty()) return false;
            writeTriangle(slots.back(), {a, b, (*outline)[best]});
            slots.pop_back();
            pieces.insert(pieces.end(), {{first, best}, {best, last}});
        }
    }
    return true;
}

bool Mesh::appendInside(std::vector<Triangle>& triangles) const {
    const int count = static_cast<int>(start_.size() / 3);
    const auto isBoundary = [this](int e) {
        const auto found = fixedEdges_.find(std::minmax(start_[e], end(e)));
        return found != fixedEdges_.end() && found->second % 2 == 1;
    };
    // 0 outside, 1 inside, -1 not visited yet.
    std::vector<int> inside(static_cast<std::size_t>(count), hasBoundaries_ ? -1 : 1);
    std::vector<int> toVisit;
    const auto visit = [&](int triangle, int isInside) {
        if (inside[triangle] >= 0) return;
        inside[triangle] = isInside;
        toVisit.push_back(triangle);
    };
    for (int e = 0; e < 3 * count; ++e)
        if (twin_[e] < 0) visit(e / 3, isBoundary(e));
    while (!toVisit.empty()) {
        const int triangle = toVisit.back();
        toVisit.pop_back();
        for (int e = 3 * triangle; e < 3 * triangle + 3; ++e)
            if (twin_[e] >= 0) visit(twin_[e] / 3, inside[triangle] ^ static_cast<int>(isBoundary(e)));
    }
    const std::size_t before = triangles.size();
    for (int t = 0; t < count; ++t)
        if (inside[t] == 1) triangles.push_back({start_[3 * t], start_[3 * t + 1], start_[3 * t + 2]});
    return triangles.size() > before;
}

}    // namespace

Err triangulatePoints(std::span<const UV> points, std::span<const std::vector<std::int32_t>> boundaries,
                      std::vector<Triangle>& triangles, std::span<const std::array<std::int32_t, 2>> lines) {
    if (points.size() < 3) return 1;
    for (const UV& p : points)
        if (!vecIsFinite({p.u, p.v, 0})) return 1;
    const std::vector<GridPoint> grid = toGrid(points);
    // Boundaries use the first of several coincident points, as the triangles do.
    std::map<GridPoint, int> firstPoints;
    for (std::size_t i = 0; i < grid.size(); ++i) firstPoints.emplace(grid[i], static_cast<int>(i));
    Mesh mesh(grid);
    if (!mesh.build()) return 1;
    for (const std::vector<std::int32_t>& boundary : boundaries)
        for (std::size_t i = 0; i < boundary.size(); ++i)
            if (!mesh.forceEdge(firstPoints[grid[boundary[i]]], firstPoints[grid[boundary[(i + 1) % boundary.size()]]],
                                true))
                return 1;
    for (const auto& [from, to] : lines)
        if (!mesh.forceEdge(firstPoints[grid[from]], firstPoints[grid[to]], false)) return 1;
    return mesh.appendInside(triangles) ? 0 : 1;
}
