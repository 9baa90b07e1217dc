#include <gmock/gmock.h>

#include <random>
#include <set>

#include "host/geometry/polygons/Delaunay.h"
#include "host/geometry/polygons/Polygon2d.h"

namespace {

double areaOf(std::span<const UV> points, std::span<const Triangle> triangles) {
    double area = 0;
    for (const Triangle& t : triangles) {
        const UV corners[] = {points[t[0]], points[t[1]], points[t[2]]};
        EXPECT_GT(signedArea(corners), 0);
        area += signedArea(corners);
    }
    return area;
}

std::vector<UV> scatterPoints(int count, unsigned seed) {
    std::mt19937 random(seed);
    std::uniform_real_distribution<double> coordinate(0, 100);
    std::vector<UV> points;
    for (int i = 0; i < count; ++i) points.push_back({coordinate(random), coordinate(random)});
    return points;
}

}    // namespace

TEST(Triangulation, CoversWhatTheBoundariesEnclose) {
    using Boundaries = std::vector<std::vector<std::int32_t>>;
    // A grid of 5 x 5 points, one foot apart; point 5 y + x is at (x, y).
    std::vector<UV> grid;
    for (int i = 0; i < 25; ++i) grid.push_back({double(i % 5), double(i / 5)});
    struct Case {
        const char* name;
        Boundaries boundaries;
        double area;
    };
    const Case cases[] = {
        {"all", {}, 16},
        {"its own outline", {{0, 4, 24, 20}}, 16},
        {"against the clock", {{20, 24, 4, 0}}, 16},
        {"a part, through points", {{5, 9, 24, 20}}, 12},
        {"an oblique part", {{0, 4, 22}}, 8},
        {"with a hole", {{0, 4, 24, 20}, {6, 8, 18, 16}}, 12},
        {"with a hole at the edge", {{0, 4, 24, 20}, {0, 2, 12, 10}}, 12},
        {"that crosses many triangles", {{0, 9, 23}}, (4 * 4 - 1 * 3) / 2.},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<Triangle> triangles;
        ASSERT_EQ(triangulatePoints(grid, c.boundaries, triangles), 0);
        EXPECT_NEAR(areaOf(grid, triangles), c.area, 1e-9);
    }
}

TEST(Triangulation, OfScatteredPointsIsDelaunayAndUsesAllPoints) {
    const std::vector<UV> points = scatterPoints(400, 1);
    std::vector<Triangle> triangles;
    ASSERT_EQ(triangulatePoints(points, {}, triangles), 0);
    std::set<int> usedPoints;
    for (const Triangle& t : triangles) {
        usedPoints.insert(t.begin(), t.end());
        // No other point may be inside the circle through the three corners.
        const UV a = points[t[0]], b = points[t[1]], c = points[t[2]];
        const double d = 2 * ((b.u - a.u) * (c.v - a.v) - (b.v - a.v) * (c.u - a.u));
        const double squaredLengthAB = (b.u - a.u) * (b.u - a.u) + (b.v - a.v) * (b.v - a.v),
                     squaredLengthAC = (c.u - a.u) * (c.u - a.u) + (c.v - a.v) * (c.v - a.v);
        const UV centre{a.u + ((c.v - a.v) * squaredLengthAB - (b.v - a.v) * squaredLengthAC) / d,
                        a.v + ((b.u - a.u) * squaredLengthAC - (c.u - a.u) * squaredLengthAB) / d};
        const double radius = std::hypot(a.u - centre.u, a.v - centre.v);
        for (const UV& p : points) EXPECT_GE(std::hypot(p.u - centre.u, p.v - centre.v), radius - 1e-5);
    }
    EXPECT_EQ(usedPoints.size(), points.size());
}

TEST(Triangulation, FollowsBoundariesAmongScatteredPoints) {
    for (unsigned seed = 1; seed <= 50; ++seed) {
        SCOPED_TRACE(seed);
        std::vector<UV> points = scatterPoints(200, seed);
        const std::vector<UV> star = {{5, 5}, {50, 20}, {95, 5}, {80, 50}, {95, 95}, {50, 80}, {5, 95}, {20, 50}};
        std::vector<std::vector<std::int32_t>> boundaries(1);
        for (const UV& p : star) {
            boundaries[0].push_back(static_cast<int>(points.size()));
            points.push_back(p);
        }
        std::vector<Triangle> triangles;
        ASSERT_EQ(triangulatePoints(points, boundaries, triangles), 0);
        EXPECT_NEAR(areaOf(points, triangles), signedArea(star), 1e-4);
    }
}

TEST(Triangulation, RefusesInputWithoutArea) {
    const double nan = std::nan("");
    struct Case {
        const char* name;
        std::vector<UV> points;
        std::vector<std::vector<std::int32_t>> boundaries;
    };
    const Case cases[] = {
        {"nothing", {}, {}},
        {"two points", {{0, 0}, {1, 0}}, {}},
        {"points on a line", {{0, 0}, {1, 1}, {3, 3}, {2, 2}}, {}},
        {"one point many times", {{4, 4}, {4, 4}, {4, 4}, {4, 4}}, {}},
        {"no numbers", {{0, 0}, {1, 0}, {0, nan}}, {}},
        {"a boundary that crosses itself", {{0, 0}, {4, 0}, {4, 4}, {0, 4}}, {{0, 2, 1, 3}}},
        {"a boundary there and back", {{0, 0}, {4, 0}, {4, 4}, {0, 4}}, {{0, 1}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<Triangle> triangles;
        EXPECT_NE(triangulatePoints(c.points, c.boundaries, triangles), 0);
        EXPECT_TRUE(triangles.empty());
    }
}
