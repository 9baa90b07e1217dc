#include "module/common/Tolerance.h"

#include <gtest/gtest.h>

#include <random>

#include "module/common/PointMap.h"

namespace {

TEST(Tolerance, AppliesUntilItsSetterIsDestroyed) {
    const XYZ a, beside(0.0005, 0, 0);
    {
        const IFCToleranceSetter coarse(1e-3);
        EXPECT_TRUE(isXYZEqual(a, beside));
        {
            const IFCToleranceSetter fine(1e-6);
            EXPECT_FALSE(isXYZEqual(a, beside));
        }
        EXPECT_TRUE(isXYZEqual(a, beside));
    }
    EXPECT_FALSE(isXYZEqual(a, beside));
    EXPECT_EQ(getTolerance(), 1e-9);
}

// Compares the map with a search of all points, which are scattered over several of its cells.
TEST(PointMap, FindsPointsWithinTheTolerance) {
    std::mt19937 random(7);
    const auto pick = [&](double limit) { return std::uniform_real_distribution<double>(-limit, limit)(random); };
    for (const double centre : {0.0, 15.9, 16.0, 1000.0, 1e9}) {
        SCOPED_TRACE(centre);
        PointMap<int> map(1);
        std::vector<XYZ> points;
        for (int i = 0; i < 200; ++i) {
            const XYZ point(centre + pick(20), centre + pick(20), centre + pick(2));
            const auto near = [&](const XYZ& p) { return vecAlmostEqual(p, point, 1); };
            const bool hasNearPoint = std::any_of(points.begin(), points.end(), near);
            const int* foundIndex = map.find(point);
            ASSERT_EQ(foundIndex != nullptr, hasNearPoint);
            if (foundIndex) {
                EXPECT_TRUE(near(points[*foundIndex]));
                continue;
            }
            map.set(point, static_cast<int>(points.size()));
            points.push_back(point);
        }
        EXPECT_GT(points.size(), 20u);
        EXPECT_LT(points.size(), 200u);
    }
}

TEST(PointMap, KeepsOneValueForEachPoint) {
    PointMap<int> map(1e-3);
    map.set({1, 1, 1}, 5);
    map.set({1.0005, 1, 1}, 6);
    EXPECT_EQ(*map.find({1, 1, 1}), 6);
    map.set({1e300, 0, 0}, 7);
    EXPECT_EQ(*map.find({1e300, 0, 0}), 7);
    EXPECT_EQ(map.find({std::nan(""), 0, 0}), nullptr);
}

}    // namespace
