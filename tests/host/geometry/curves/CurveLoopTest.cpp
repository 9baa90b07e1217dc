#include <gmock/gmock.h>

#include "host/geometry/curves/CurveLoop.h"
#include "tests/SimpleGeometry.h"

namespace {

// A rectangle with a half circle at its right end.
CurveLoop halfStadium() {
    CurveLoop loop;
    loop.append(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(4, 0, 0)));
    loop.append(std::make_unique<GArc>(XYZ(4, 1, 0), 1, -kY, kX, 0, kPi));
    loop.append(std::make_unique<GLine>(XYZ(4, 2, 0), XYZ(0, 2, 0)));
    loop.append(std::make_unique<GLine>(XYZ(0, 2, 0), XYZ(0, 0, 0)));
    return loop;
}

}    // namespace

TEST(CurveLoop, IsCounterClockwiseInItsPlane) {
    struct Case {
        const char* name;
        CurveLoop loop;
        XYZ normal;
        double area;
    };
    const Case cases[] = {
        {"a rectangle", rectangle(0, 0, 4, 3), kZ, 12},
        {"far from the origin", rectangle(3e6, 5e6, 4, 3), kZ, 12},
        {"an upright one", CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 0, 3}, {0, 0, 3}}), -kY, 12},
        {"an L", CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 1, 0}, {1, 1, 0}, {1, 3, 0}, {0, 3, 0}}), kZ, 6},
        {"a circle", circle({7, 8, 9}, 2), kZ, 4 * kPi},
        {"lines and an arc", halfStadium(), kZ, 8 + kPi / 2},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        for (const bool flipped : {false, true}) {
            CurveLoop loop = c.loop;
            if (flipped) loop.flip();
            const XYZ normal = flipped ? -c.normal : c.normal;
            Plane plane;
            bool notUnique = true;
            ASSERT_EQ(loop.getPlane(plane, &notUnique), 0);
            EXPECT_FALSE(notUnique);
            EXPECT_TRUE(vecAlmostEqual(plane.getNorm(), normal));
            EXPECT_TRUE(vecAlmostEqual(vecCross(plane.getXVec(), plane.getYVec()), plane.getNorm()));
            EXPECT_TRUE(loop.isCCW(normal));
            EXPECT_FALSE(loop.isCCW(-normal));
            EXPECT_NEAR(vecLength(loop.getAreaVector()), c.area, 1e-8);
        }
    }
}

TEST(CurveLoop, DistinguishesLoopsWithoutAPlaneFromThoseWithMany) {
    struct Case {
        const char* name;
        CurveLoop loop;
        Err err;
        bool hasManyPlanes;
    };
    CurveLoop line(true), corner(true), zigzag(true);
    line.append(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(5, 5, 0)));
    corner.append(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(5, 0, 0)));
    corner.append(std::make_unique<GLine>(XYZ(5, 0, 0), XYZ(5, 5, 0)));
    for (const auto& [a, b] :
         {std::pair(XYZ(0, 0, 0), XYZ(1, 1, 0)), {XYZ(1, 1, 0), XYZ(3, -1, 0)}, {XYZ(3, -1, 0), XYZ(4, 0, 0)}})
        zigzag.append(std::make_unique<GLine>(a, b));
    // clang-format off
    const Case cases[] = {
        {"bent out of its plane",    CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 4, 1}, {0, 4, 0}}), 1, false},
        {"nothing",                  CurveLoop(),                                                      1, false},
        {"not a number",             CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, NAN, 0}}),          1, false},
        {"a straight line",          line,                                                             0, true},
        {"an open corner",           corner,                                                         0, false},
        {"an area that cancels out", zigzag,                                                           0, false},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Plane plane;
        bool notUnique = false;
        EXPECT_EQ(c.loop.getPlane(plane, &notUnique), c.err);
        EXPECT_EQ(notUnique, c.hasManyPlanes);
        if (c.err) continue;
        for (const XYZ& p : c.loop.tessellate()) EXPECT_NEAR(plane.signedDistance(p), 0, 1e-9);
    }
}

TEST(CurveLoop, RecognisesRectangles) {
    struct Case {
        const char* name;
        CurveLoop loop;
        bool isRectangular;
        double width, height;
    };
    CurveLoop rotated = rectangle(0, 0, 4, 3);
    rotated.transform(Trf::rotation({1, 2, 3}, 0.7));
    const Case cases[] = {
        {"a rectangle", rectangle(1, 2, 4, 3), true, 4, 3},
        {"a turned one", rotated, true, 4, 3},
        {"with inexact corners", CurveLoop::polygon({{0, 0, 0}, {4, 1e-7, 0}, {4, 3, 0}, {1e-7, 3, 0}}), true, 4, 3},
        {"with a side in two parts", CurveLoop::polygon({{0, 0, 0}, {2, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}}), true,
         4, 3},
        {"an L", CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 1, 0}, {1, 1, 0}, {1, 3, 0}, {0, 3, 0}}), false, 0, 0},
        {"a rhomb", CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {5, 3, 0}, {1, 3, 0}}), false, 0, 0},
        {"a triangle", CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {0, 3, 0}}), false, 0, 0},
        {"a side that goes back", CurveLoop::polygon({{0, 0, 0}, {5, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}}), false, 0,
         0},
        {"a round end", halfStadium(), false, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Plane plane;
        ASSERT_EQ(c.loop.getPlane(plane), 0);
        UV a, b;
        ASSERT_EQ(c.loop.isRectangular(plane, a, b), c.isRectangular);
        if (!c.isRectangular) continue;
        EXPECT_NEAR(std::abs(b.u - a.u), c.width, 1e-6);
        EXPECT_NEAR(std::abs(b.v - a.v), c.height, 1e-6);
    }
}

TEST(CurveLoop, MeasuresArcsExactly) {
    const CurveLoop loop = halfStadium();
    EXPECT_NEAR(loop.exactLengthSlowlyComputed(), 10 + kPi, 1e-12);
    const BBox box = loop.getBBox();
    EXPECT_TRUE(vecAlmostEqual(box.min, {0, 0, 0}));
    EXPECT_TRUE(vecAlmostEqual(box.max, {5, 2, 0}));
}

TEST(CurveLoop, PutsCurvesHeadToTail) {
    const GLine a(XYZ(0, 0, 0), XYZ(4, 0, 0)), b(XYZ(4, 3, 0), XYZ(4, 0, 0)), c(XYZ(4, 3, 0), XYZ(0, 0, 0)),
        distant(XYZ(9, 9, 0), XYZ(8, 8, 0));
    struct Case {
        const char* name;
        std::vector<GLine> curves;
        Err err;
    };
    GLine backwards = a;
    backwards.flip();
    const Case cases[] = {
        {"some run backwards", {a, b, c}, 0},
        {"the first runs backwards", {backwards, b, c}, 0},
        {"one is elsewhere", {a, distant, c}, 1},
        {"the loop stays open", {a, b}, 1},
    };
    for (const Case& k : cases) {
        SCOPED_TRACE(k.name);
        CurveLoop loop;
        for (const GLine& curve : k.curves) loop.append(curve);
        const XYZ before = loop[0].getEnd(0);
        EXPECT_EQ(loop.flipCurvesToMakeContinuous(), k.err);
        EXPECT_EQ(loop.isContinuousWithinTolerance(), k.err == 0);
        if (k.err) {
            EXPECT_EQ(loop[0].getEnd(0), before);
        }
    }
}

TEST(CurveLoop, TrimsNeighboursAfterAnOffset) {
    for (const double distance : {0.5, -0.5}) {
        SCOPED_TRACE(distance);
        const CurveLoop outline = halfStadium();
        CurveLoop parallel;
        for (const GCurve& curve : outline) parallel.append(curve.offset(distance));
        ASSERT_EQ(parallel.trimCurvesToNbrs(), 0);
        EXPECT_TRUE(parallel.isValid());
        // The offset applies to three sides of the straight part, and all around the round end.
        const double height = 2 + 2 * distance, area = (4 + distance) * height + kPi * height * height / 8;
        EXPECT_NEAR(vecLength(parallel.getAreaVector()), area, 1e-9);
    }
}

TEST(CurveLoop, MergesCollinearLines) {
    CurveLoop loop = CurveLoop::polygon({{2, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}, {0, 1, 0}, {0, 0, 0}});
    ASSERT_EQ(loop.aggregateAdjacentCurves(), 0);    // one pair of lines meets where the loop starts
    EXPECT_EQ(loop.numCurves(), 4);
    EXPECT_TRUE(loop.isValid());
    EXPECT_NEAR(vecLength(loop.getAreaVector()), 12, 1e-12);
}

TEST(CurveLoop, RemovesShortCurves) {
    struct Case {
        const char* name;
        CurveLoop loop;
        Err err;
        int numCurves;
        double area;
    };
    const Case cases[] = {
        {"one at a corner", CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 0.0001, 0}, {4, 3, 0}, {0, 3, 0}}), 0, 4, 12},
        {"none", rectangle(0, 0, 4, 3), 0, 4, 12},
        {"nothing else", rectangle(0, 0, 0.0001, 0.0001), 9, 4, 1e-8},
        {"a sliver", rectangle(0, 0, 4, 0.0001), 9, 4, 4e-4},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        CurveLoop loop = c.loop;
        EXPECT_EQ(removeShortCurvesFromLoop(loop), c.err);
        EXPECT_EQ(loop.numCurves(), c.numCurves);
        EXPECT_NEAR(vecLength(loop.getAreaVector()), c.area, 1e-3);
        EXPECT_TRUE(loop.isContinuousWithinTolerance(1e-9));
    }
}

TEST(CurveLoops, AreOrientedOrRefused) {
    CurveLoop open(true);
    open.append(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(4, 0, 0)));
    open.append(std::make_unique<GLine>(XYZ(4, 0, 0), XYZ(4, 4, 0)));
    // clang-format off
    struct Case { const char* name; std::vector<CurveLoop> loops; Err err; };
    const Case cases[] = {
        {"a hole",                       {rectangle(0, 0, 9, 9), rectangle(1, 1, 2, 2)},                        0},
        {"a hole at another height",     {rectangle(0, 0, 9, 9), rectangle(1, 1, 2, 2, 5)},                     0},
        {"a round hole",                 {rectangle(0, 0, 9, 9), circle({4, 4, 0}, 2)},                         0},
        {"a hole outside",               {rectangle(0, 0, 9, 9), rectangle(20, 1, 2, 2)},                       1},
        {"a hole across the edge",       {rectangle(0, 0, 9, 9), rectangle(8, 1, 2, 2)},                        1},
        {"a hole that touches the edge", {rectangle(0, 0, 9, 9), rectangle(7, 1, 2, 2)},                        1},
        {"a hole around everything",     {rectangle(1, 1, 2, 2), rectangle(0, 0, 9, 9)},                        1},
        {"a hole in a hole",             {rectangle(0, 0, 9, 9), rectangle(1, 1, 6, 6), rectangle(2, 2, 2, 2)}, 1},
        {"the inner hole first",         {rectangle(0, 0, 9, 9), rectangle(2, 2, 2, 2), rectangle(1, 1, 6, 6)}, 1},
        {"holes that cross",             {rectangle(0, 0, 9, 9), rectangle(1, 1, 3, 3), rectangle(2, 2, 3, 3)}, 1},
        {"an open loop",                 {open},                                                                1},
        {"standing on edge",             {CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 0, 3}, {0, 0, 3}})},    1},
        {"nothing",                      {},                                                                    1},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        for (const XYZ& direction : {kZ, -kZ}) {
            std::vector<CurveLoop> loops = c.loops;
            ASSERT_EQ(checkAndFlipCurveLoops(loops, direction), c.err);
            if (c.err) continue;
            for (std::size_t i = 0; i < loops.size(); ++i) EXPECT_EQ(loops[i].isCCW(direction), i == 0);
        }
    }
}

TEST(CurveLoops, HaveTheAreaBetweenThem) {
    CurveLoop tilted = rectangle(0, 0, 4, 5);
    tilted.transform({kX, (kY * 4 + kZ * 3) / 5, kZ, {}});    // a roof with a slope of 3 in 4
    struct Case {
        const char* name;
        std::vector<CurveLoop> loops;
        const Plane* plane;
        double area;
    };
    const Plane ground;
    const Case cases[] = {
        {"with holes", {rectangle(0, 0, 10, 10), rectangle(1, 1, 2, 2), circle({6, 6, 0}, 1)}, nullptr, 96 - kPi},
        {"holes first", {rectangle(1, 1, 2, 2), rectangle(0, 0, 10, 10)}, nullptr, 96},
        {"a roof", {tilted}, nullptr, 20},
        {"a roof on the plan", {tilted}, &ground, 16},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        double area = 0;
        ASSERT_EQ(CurveLoopUtilities::computeAreaOfCurveLoops(c.loops, area, c.plane), 0);
        EXPECT_NEAR(area, c.area, 1e-9);
    }
}

TEST(CurveLoops, AreProjectedOntoAPlane) {
    const Plane slope((kZ * 4 - kY * 3) / 5, {0, 0, 10});
    CurveLoop projected;
    ASSERT_EQ(projectCurveLoopOntoSurface(slope, circle({0, 0, 0}, 4), kZ, projected), 0);
    EXPECT_EQ(projected[0].curveType(), CurveType::Ellipse);
    EXPECT_NEAR(vecLength(projected.getAreaVector()), 16 * kPi * 5 / 4, 1e-9);
    for (const XYZ& p : projected.tessellate()) EXPECT_NEAR(p.z, 10 + p.y * 3 / 4, 1e-9);
    EXPECT_NE(projectCurveLoopOntoSurface(slope, rectangle(0, 0, 1, 1), kX, projected), 0);
}
