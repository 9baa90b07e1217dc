#include "module/import/openings/DoorSymbols.h"

#include <gtest/gtest.h>

namespace {

constexpr double kWidth = 3, kWallThickness = 1;

BBox getExtent(const std::vector<std::unique_ptr<GCurve>>& curves) {
    BBox box;
    for (const auto& curve : curves) box.add(curve->getBBox());
    return box;
}

// The opening reaches from x = -1.5 to 1.5, and the wall from y = -0.5 to 0.5.
TEST(DoorSymbols, ShowWhereTheLeavesSwing) {
    const std::vector<DoorPanel> thick{{.depth = 0.1}}, thin{{.depth = 0}},
        uneven{{.depth = 0, .width = 0.4}, {.depth = 0, .width = 0.6}};
    // clang-format off
    const struct {
        const char* operation;
        const std::vector<DoorPanel>& panels;
        std::size_t lines, arcs;
        UV min, max;
    } cases[] = {
        {"SINGLE_SWING_LEFT",                       thick,  4, 1, {-1.5, 0.5},  {1.5, 3.5}},
        {"single_swing_right",                      thin,   1, 1, {-1.5, 0.5},  {1.5, 3.5}},
        {"DOUBLE_SWING_LEFT",                       thick,  5, 2, {-1.5, -3.5}, {1.5, 3.5}},
        {"DOUBLE_DOOR_SINGLE_SWING",                uneven, 2, 2, {-1.5, 0.5},  {1.5, 2.3}},
        {"DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_LEFT",  uneven, 3, 2, {-1.5, -2.3}, {1.5, 1.7}},
        {"DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_RIGHT", uneven, 3, 2, {-1.5, -1.7}, {1.5, 2.3}},
        {"DOUBLE_DOOR_DOUBLE_SWING",                uneven, 4, 4, {-1.5, -2.3}, {1.5, 2.3}},
        {"SLIDING_TO_LEFT",                         thick,  4, 0, {-1.5, 0},    {1.5, 1.1875}},
        {"DOUBLE_DOOR_SLIDING",                     thick,  7, 0, {-1.5, 0},    {1.5, 1.1875}},
        {"REVOLVING",                               thick,  2, 1, {-1.5, -1.5}, {1.5, 1.5}},
        {"ROLLINGUP",                               thick,  6, 0, {-1.5, 0},    {1.5, 3}},
        {"FOLDING_TO_RIGHT",                        thick,  2, 0, {0, 0},       {1.5, 0.75}},
    };
    // clang-format on
    for (const auto& c : cases) {
        SCOPED_TRACE(c.operation);
        const std::vector<std::unique_ptr<GCurve>> curves =
            createDoorSymbolicLines(c.operation, c.panels, kWidth, kWallThickness);
        const auto arcs =
            std::ranges::count(curves, CurveType::Arc, [](const auto& curve) { return curve->curveType(); });
        EXPECT_EQ(arcs, c.arcs);
        EXPECT_EQ(curves.size() - arcs, c.lines);
        const BBox box = getExtent(curves);
        EXPECT_TRUE(vecAlmostEqual(box.min, {c.min.u, c.min.v, 0})) << box.min.x << ' ' << box.min.y;
        EXPECT_TRUE(vecAlmostEqual(box.max, {c.max.u, c.max.v, 0})) << box.max.x << ' ' << box.max.y;
    }
}

TEST(DoorSymbols, AreOmittedIfTooLittleIsKnown) {
    EXPECT_TRUE(
        createDoorSymbolicLines("DOUBLE_DOOR_SINGLE_SWING", std::vector<DoorPanel>(1), kWidth, kWallThickness).empty());
    EXPECT_TRUE(createDoorSymbolicLines("USERDEFINED", {}, kWidth, kWallThickness).empty());
}

}    // namespace
