#include "host/geometry/kernel/KernelBoolean.h"

#include "tests/host/geometry/solids/SolidChecks.h"

TEST(KernelBoolean, StopsWhenItsTimeIsOver) {
    const auto solid = prism({circle({}, 4)}, 4), tool = prism({circle({3, 0, 0}, 4)}, 9);
    EXPECT_EQ(combineByKernel(*solid, *tool, BooleanType::Difference, std::chrono::milliseconds(0)), kSolidTookTooLong);
    EXPECT_EQ(solid->faces().size(), 4u);
    EXPECT_EQ(combineByKernel(*solid, *tool, BooleanType::Difference), kSolidOk);
    EXPECT_LT(solid->getVolume(), 16 * 4 * kPi - 1);
}

// The kernel calls these successes, though some faces of what it made have no boundary.
TEST(KernelBoolean, RefusesWhatTheKernelMakesOfOutlinesThatCrossThemselves) {
    const XYZ corners[] = {{0, 0, 0}, {4, 4, 0}, {4, 0, 0}, {0, 5, 0}};
    CurveLoop petals;
    for (int i = 0; i < 4; ++i) {
        const XYZ from = corners[i], to = corners[(i + 1) % 4];
        XYZ x = from - to;
        double size = 0;
        vecUnit(x, &size);
        petals.append(std::make_unique<GArc>((from + to) / 2, size / 2, x, vecCross(kZ, x), 0, kPi));
    }
    const auto solid = prism({petals}, 4);
    const std::size_t numFaces = solid->faces().size();
    EXPECT_EQ(combineByKernel(*solid, *prism({rectangle(1, 1, 8, 1)}, 4), BooleanType::Difference), kSolidFailed);
    EXPECT_EQ(solid->faces().size(), numFaces);
}

// A small bite out of something large is no oversight of the kernel's.
TEST(KernelBoolean, BelievesInSmallCuts) {
    const auto solid = prism({circle({}, 10)}, 10), tool = prism({circle({10, 0, 4}, 0.5)}, 1);
    // The part of the small circle within the large one.
    const double r = 0.5, R = 10, x = (2 * R * R - r * r) / (2 * R);
    const double common = r * r * std::acos((R - x) / r) + R * R * std::acos(x / R) - R * std::sqrt(R * R - x * x);
    ASSERT_EQ(combineByKernel(*solid, *tool, BooleanType::Difference), kSolidOk);
    EXPECT_NEAR(solid->getVolume(), 1000 * kPi - common, 1e-6);
    expectSound(*solid);
}
