/*
 * Compares one solid with a moved, a mirrored and a slightly wider copy of itself, and expects
 * areGeometriesEqual to return 0 just for the moved one, along with the transform that leads to
 * it.
 */
#include <gmock/gmock.h>

#include "host/geometry/solids/SameShape.h"

// An L of 4 x 3 with a box above one corner. No rotation or reflection maps it to itself.
TEST(SameShape, FindsTheTransformBetweenCopies) {
    const auto make = [](double legWidth) {
        auto solid = std::make_unique<Geometry>();
        const CurveLoop outline =
            CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, legWidth, 0}, {2, legWidth, 0}, {2, 3, 0}, {0, 3, 0}});
        const CurveLoop box = CurveLoop::polygon({{0, 0, 6}, {1, 0, 6}, {1, 1, 6}, {0, 1, 6}});
        // Both extrusions go into the same Geometry. The L reaches from z = 0 to 5 and the box
        // from 6 to 7, so the two bodies do not touch.
        EXPECT_EQ(solid->extrudeCurveLoops({&outline, 1}, {0, 0, 1}, 5), 0);
        EXPECT_EQ(solid->extrudeCurveLoops({&box, 1}, {0, 0, 1}, 1), 0);
        return solid;
    };
    Trf placement = Trf::rotation({1, 2, 3}, 0.7), foundPlacement;
    placement.origin = {100, 20, -3};
    const std::unique_ptr<Geometry> shape = make(1), moved = make(1), mirrored = make(1), different = make(1.1);
    ASSERT_EQ(moved->transform(placement), 0);
    ASSERT_EQ(areGeometriesEqual(*shape, *moved, foundPlacement), 0);
    // Comparing mapped points avoids comparing the axes one by one. The third point is the top
    // corner of the box, at 6 + 1 = 7.
    for (const XYZ& p : {XYZ(0, 0, 0), XYZ(4, 1, 0), XYZ(1, 1, 7)})
        EXPECT_TRUE(vecAlmostEqual(foundPlacement.point(p), placement.point(p), 1e-9));

    // Reversing x alone makes a mirror image, which no rotation can turn back into the original.
    ASSERT_EQ(mirrored->transform({{-1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {}}), 0);
    EXPECT_NE(areGeometriesEqual(*shape, *mirrored, foundPlacement), 0);
    EXPECT_NE(areGeometriesEqual(*shape, *different, foundPlacement), 0);
}
