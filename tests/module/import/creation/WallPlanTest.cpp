#include "module/import/creation/WallPlan.h"

#include <gtest/gtest.h>

namespace {

CurveLoop rectangle(double x, double y, double toX, double toY) {
    return CurveLoop::polygon({{x, y, 0}, {toX, y, 0}, {toX, toY, 0}, {x, toY, 0}});
}

// Two walls end to end, 20 ft and 10 ft long, one parallel to them, and a quarter of a round one.
TEST(WallPlan, RemovesCurvesOnWalls) {
    WallPlan walls;
    for (const CurveLoop& footprint : {rectangle(0, 0, 20, 1), rectangle(20, 0, 30, 1), rectangle(0, 9, 30, 10)})
        walls.add(footprint);
    const XYZ center(100, 0, 0), x(1, 0, 0), y(0, 1, 0);
    CurveLoop roundWall;
    roundWall.append(GArc(center, 21, x, y, 0, kPi / 2));
    roundWall.append(GLine({100, 21, 0}, {100, 20, 0}));
    roundWall.append(GArc(center, 20, x, -y, -kPi / 2, 0));
    roundWall.append(GLine({120, 0, 0}, {121, 0, 0}));
    walls.add(roundWall);

    const GLine within({1, 0.5, 7}, {25, 0.5, 7}), along({0, 1, 7}, {30, 1, 7}),
        nearlyAlong({30, 1.01, 7}, {0, 1.005, 7}), beyond({5, 1, 7}, {42, 1, 7}), between({8, 1, 7}, {8, 9, 7}),
        betweenAxes({8, 9.5, 7}, {8, 0.5, 7}), across({8, -3, 7}, {8, 5, 7}), aslant({1, 1, 7}, {7, 9, 7}),
        beside({0, 1.1, 7}, {30, 1.1, 7});
    const GArc onFace(center, 20, x, y, 0, kPi / 2), beyondFace(center, 20, x, y, 0, kPi),
        inRoom(center, 19, x, y, 0, kPi / 2);
    // `remaining` and `length` are the number and the total length of the pieces that are left of the curve.
    // clang-format off
    struct Case { const char* name; const GCurve& curve; std::size_t remaining; double length; };
    const Case cases[] = {
        {"within",            within,      0, 0},
        {"along both",        along,       0, 0},
        {"nearly along both", nearlyAlong, 0, 0},
        {"beyond the end",    beyond,      1, 12},
        {"from face to face", between,     1, 8},
        {"from axis to axis", betweenAxes, 1, 8},
        {"across",            across,      2, 7},
        {"aslant",            aslant,      1, 10},
        {"beside",            beside,      1, 30},
        {"round the face",    onFace,      0, 0},
        {"and beyond it",     beyondFace,  1, 20 * kPi},
        {"round the room",    inRoom,      1, 19 * kPi / 2},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<std::unique_ptr<GCurve>> curves;
        curves.push_back(c.curve.copy());
        const std::vector<std::unique_ptr<GCurve>> remaining = walls.leaveOutCovered(std::move(curves));
        EXPECT_EQ(remaining.size(), c.remaining);
        double length = 0;
        for (const std::unique_ptr<GCurve>& curve : remaining) {
            length += curve->approxLength();
            EXPECT_EQ(curve->getEnd(0).z, c.curve.getEnd(0).z);
        }
        EXPECT_NEAR(length, c.length, 1e-6);
    }
}

}    // namespace
