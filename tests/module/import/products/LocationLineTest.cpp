#include "module/import/products/LocationLine.h"

#include "tests/SimpleGeometry.h"
#include "tests/module/common/Near.h"

namespace {

CurveLoop quarterRing(double inner, double outer) {
    CurveLoop outline;
    outline.append(GArc({}, outer, kX, kY, 0, kPi / 2));
    outline.append(GLine({0, outer, 0}, {0, inner, 0}));
    GArc innerArc({}, inner, kX, kY, 0, kPi / 2);
    innerArc.flip();
    outline.append(innerArc);
    outline.append(GLine({inner, 0, 0}, {outer, 0, 0}));
    return outline;
}

TEST(LocationLine, RunsThroughTheMiddle) {
    const GLine beside({0, -1, 5}, {10, -1, 5});
    const GArc innerArc({}, 9, kX, kY, 0, kPi / 2);
    struct Case {
        const char* name;
        CurveLoop outline;
        const GCurve* axis;
        double thickness;
        XYZ start, end;
    };
    const Case cases[] = {
        {"axis beside it",
         CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 1, 0}, {0, 1, 0}}),
         &beside,
         1,
         {0, 0.5, 5},
         {10, 0.5, 5}},
        {"no axis",
         CurveLoop::polygon({{0, 0, 0}, {1, 0, 0}, {1, 10, 0}, {0, 10, 0}}),
         nullptr,
         1,
         {0.5, 0, 0},
         {0.5, 10, 0}},
        {"stepped end",
         CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, .5, 0}, {9.5, .5, 0}, {9.5, 1, 0}, {0, 1, 0}}),
         &beside,
         1,
         {0, 0.5, 5},
         {10, 0.5, 5}},
        {"curved", quarterRing(9, 10), &innerArc, 1, {9.5, 0, 0}, {0, 9.5, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        LocationLine line;
        ASSERT_EQ(findLocationLine(c.outline, c.axis, line), 0);
        EXPECT_NEAR(line.thickness, c.thickness, 1e-9);
        EXPECT_THAT(line.curve->getEnd(0), Near(c.start));
        EXPECT_THAT(line.curve->getEnd(1), Near(c.end));
    }
}

TEST(LocationLine, NeedsTwoParallelSides) {
    const GLine along({0, 0, 0}, {10, 0, 0}), rising({0, 0, 0}, {10, 0, 1}), tooShort({0, 0, 0}, {1e-5, 0, 0});
    const CurveLoop straight = CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 1, 0}, {0, 1, 0}});
    struct Case {
        const char* name;
        CurveLoop outline;
        const GCurve* axis;
    };
    const Case cases[] = {
        {"nothing", CurveLoop(), &along},
        {"triangle", CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {5, 1, 0}}), &along},
        {"tapering", CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 2, 0}, {0, 1, 0}}), &along},
        {"corner", CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 5, 0}, {9, 5, 0}, {9, 1, 0}, {0, 1, 0}}), &along},
        {"straight axis", quarterRing(9, 10), &along},
        {"rising axis", straight, &rising},
        {"no length", straight, &tooShort},
        {"curved, no axis", quarterRing(9, 10), nullptr},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        LocationLine line;
        EXPECT_NE(findLocationLine(c.outline, c.axis, line), 0);
    }
}

}    // namespace
