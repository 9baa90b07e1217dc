/*
 * Builds solids between two outlines with createBlendedSolid and compares their volumes with known
 * formulas, then passes pairs of ends that have to be refused. The helpers take loops by value and
 * return changed copies, so one square can serve as the bottom and as the source of many tops.
 * Both tests walk through a table, and the name of the current case is added to the messages of
 * failed checks.
 */
#include <gmock/gmock.h>

#include "host/shapes/Solids.h"
#include "tests/host/shapes/SolidChecks.h"

namespace {

CurveLoop moved(CurveLoop loop, const Trf& trf) {
    EXPECT_EQ(loop.transform(trf), 0);
    return loop;
}

// Scales about the zero point and moves afterwards. With 0.5 and kZ * 3, the corner (-1, -1, 0)
// becomes (-0.5, -0.5, 3).
Trf scaled(double by, const XYZ& origin) { return {kX * by, kY * by, kZ * by, origin}; }

// A circle in four quarters, from the corner of a square around it to the next.
CurveLoop quarteredCircle(double radius, double z) {
    CurveLoop loop;
    // The first arc runs from -135 to -45 degrees. It therefore starts in the direction of (-1,
    // -1), the first corner of the square it is blended with, and each arc lies opposite one side.
    // Starting at 0 degrees would twist the solid and change its volume.
    for (int i = 0; i < 4; ++i)
        loop.append(std::make_unique<GArc>(XYZ(0, 0, z), radius, kX, kY, (i - 1.5) * kPi / 2, (i - 0.5) * kPi / 2, i));
    return loop;
}

CurveLoop backwards(CurveLoop loop) {
    loop.flip();
    return loop;
}

}  // namespace

TEST(Blend, HasTheVolumeBetweenItsEnds) {
    const CurveLoop square = rectangle(-1, -1, 2, 2);
    const double turn = 0.5;
    // The x axis climbs by 0.5 per unit, so the top lies at 3 + 0.5 * x, between 2.5 and 3.5 above
    // the square. Its mean height is 3, which gives the volume 4 * 3 = 12.
    const Trf roof({1, 0, 0.5}, kY, kZ, {0, 0, 3});
    struct Case { const char* name; CurveLoop bottom, top; std::size_t faces, planar; double volume; };
    // A stump of height h between similar ends with the areas A and B has the volume h / 3 * (A +
    // B + sqrt(A * B)). For the frustum that is 3 / 3 * (4 + 1 + 2) = 7. Where the sides are
    // curved, just the two ends count as planar.
    const Case cases[] = {
        {"a frustum",              square,                  moved(square, scaled(0.5, kZ * 3)),                              6, 6, 3 * (4 + 1 + 2) / 3.},
        {"its end runs backwards", square,                  backwards(moved(square, scaled(0.5, kZ * 3))),                   6, 6, 3 * (4 + 1 + 2) / 3.},
        {"both ends do",           backwards(square),       backwards(moved(square, scaled(0.5, kZ * 3))),                   6, 6, 3 * (4 + 1 + 2) / 3.},
        {"downwards",              square,                  moved(square, scaled(0.5, kZ * -3)),                             6, 6, 3 * (4 + 1 + 2) / 3.},
        {"an oblique prism",       square,                  moved(square, Trf::translation({1, 2, 3})),                      6, 6, 12},
        {"up to a slope",          square,                  moved(square, roof),                                             6, 6, 12},
        {"a cylinder",             circle({}, 2),           circle(kZ * 3, 2),                                               4, 2, 12 * kPi},
        {"a cone's stump",         circle({}, 2),           circle(kZ * 3, 1),                                               4, 2, kPi * (4 + 1 + 2)},
        {"an oblique one",         circle({}, 2),           circle({1, 0, 3}, 1),                                            4, 2, kPi * (4 + 1 + 2)},
        {"a twisted column",       square,                  moved(moved(square, Trf::rotation(kZ, turn)), Trf::translation(kZ * 3)), 6, 2, 8 + 4 * std::cos(turn)},
        {"from square to round",   square,                  quarteredCircle(1, 6),                       6, 2, 8 + 2 * kPi + 16 * std::sqrt(2.) / kPi},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Geometry solid;
        ASSERT_EQ(createBlendedSolid(c.bottom, c.top, solid, 99), kSolidOk);
        expectSound(solid);
        EXPECT_EQ(solid.faces().size(), c.faces);
        EXPECT_EQ(std::count_if(solid.faces().begin(), solid.faces().end(), [](const Face& f) { return f.isPlanar(); }), c.planar);
        EXPECT_NEAR(solid.getVolume(), c.volume, 1e-9);
        // The number passed to createBlendedSolid has to be found again on each face.
        for (const Face& face : solid.faces()) EXPECT_EQ(face.getHist().first, 99);
    }
}

TEST(Blend, RefusesEndsWithoutAnInsideBetweenThem) {
    const CurveLoop square = rectangle(0, 0, 4, 4);
    CurveLoop open = rectangle(0, 0, 4, 4, 3);
    // Without its fourth side, the loop no longer returns to its start.
    open.removeCurveFromLoop(3);
    struct Case { const char* name; CurveLoop top; };
    // The ends that go through each other meet because the tilted one lies at x / sqrt(2) - 1,
    // which runs from -1 at x = 0 to about 1.83 at x = 4, while the square stays at 0.
    const Case cases[] = {
        {"in one plane",                rectangle(9, 0, 4, 4)},
        {"closer than a vertex",        rectangle(0, 0, 4, 4, 1e-4)},
        {"through each other",          moved(square, {(kX + kZ) / std::sqrt(2.), kY, (kZ - kX) / std::sqrt(2.), {0, 0, -1}})},
        {"one with fewer curves",       CurveLoop::polygon({{0, 0, 3}, {4, 0, 3}, {0, 4, 3}})},
        {"open",                        open},
        {"nothing",                     {}},
        {"not a number",                rectangle(0, 0, NAN, 4, 3)},
    };
    const auto before = prism({rectangle(0, 0, 1, 1)}, 1);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // A fresh copy for each case keeps one case from affecting the next. Its six faces have to
        // survive the refusal.
        const auto solid = before->copy();
        EXPECT_EQ(createBlendedSolid(square, c.top, *solid), kSolidBadInput);
        EXPECT_EQ(solid->faces().size(), 6u);
    }
}
