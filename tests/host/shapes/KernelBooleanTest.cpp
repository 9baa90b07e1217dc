/*
 * Checks that combineByKernel changes its first solid in place when it succeeds, and keeps the
 * number of its faces when it runs out of time or has to reject the result.
 */
#include "host/shapes/KernelBoolean.h"

#include "tests/host/shapes/SolidChecks.h"

TEST(KernelBoolean, StopsWhenItsTimeIsOver) {
    const auto solid = prism({circle({}, 4)}, 4), tool = prism({circle({3, 0, 0}, 4)}, 9);
    EXPECT_EQ(combineByKernel(*solid, *tool, BooleanType::Difference, std::chrono::milliseconds(0)), kSolidTookTooLong);
    EXPECT_EQ(solid->faces().size(), 4u);
    EXPECT_EQ(combineByKernel(*solid, *tool, BooleanType::Difference), kSolidOk);
    // The whole cylinder has a volume of kPi * 4 * 4 * 4, about 201. The tool has to take away
    // more than 1 of it.
    EXPECT_LT(solid->getVolume(), 16 * 4 * kPi - 1);
}

// The kernel calls these successes, though some faces of what it made have no boundary.
TEST(KernelBoolean, RefusesWhatTheKernelMakesOfOutlinesThatCrossThemselves) {
    const XYZ corners[] = {{0, 0, 0}, {4, 4, 0}, {4, 0, 0}, {0, 5, 0}};
    CurveLoop petals;
    // Each side of the crossing outline becomes the diameter of a half circle. The first one, from
    // (0, 0, 0) to (4, 4, 0), gets the centre (2, 2, 0) and the radius 2.83. Since x points back
    // to the start, angle 0 is the start and kPi the end, and consecutive arcs meet.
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
