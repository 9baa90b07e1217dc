#include <gmock/gmock.h>

#include "host/geometry/curves/CurveLoop.h"

// A building with a courtyard, in it a pavilion with its own courtyard, and a shed outside.
TEST(LoopGroups, GroupHolesWithTheirOuterLoops) {
    const auto square = [](double x, double y, double size) {
        return CurveLoop::polygon({{x, y, 0}, {x + size, y, 0}, {x + size, y + size, 0}, {x, y + size, 0}});
    };
    const std::vector<CurveLoop> loops{square(3, 3, 1), square(20, 0, 2), square(0, 0, 10), square(1, 1, 8),
                                       square(2, 2, 4)};
    std::vector<std::vector<double>> widths;
    for (const std::vector<CurveLoop>& group : groupCurveLoops(loops, {0, 0, 1})) {
        widths.emplace_back();
        for (const CurveLoop& loop : group) widths.back().push_back(loop[0].approxLength());
    }
    using testing::ElementsAre;
    EXPECT_THAT(widths, ElementsAre(ElementsAre(2), ElementsAre(10, 8), ElementsAre(4, 1)));
}
