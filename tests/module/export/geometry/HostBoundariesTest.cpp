/*
 * Checks which floors and roofs canSupportHostBoundary accepts, and what thickness and parts it
 * reports for them. Elements are added to a small storey from rectangular outlines. A sloped roof
 * also gets its area in plan computed, which must fail for a floor.
 */
#include "module/export/geometry/HostBoundaries.h"

#include "tests/host/elements/shells/Storey.h"
#include "tests/module/common/Near.h"

namespace {

TEST(HostBoundary, IsThatOfFlatPartsOfOneThickness) {
    Storey s;
    // The second rectangle lies in the first and is a hole, so two parts remain. The hole's area
    // of 4 isn't taken off the 200.
    const std::vector<CurveLoop> outlines{rectangle(0, 0, 20, 10), rectangle(5, 5, 2, 2), rectangle(30, 0, 4, 4)};
    HostBoundary boundary;
    ASSERT_TRUE(canSupportHostBoundary(s.add<Floor>(s.floorType, outlines), boundary));
    EXPECT_NEAR(boundary.thickness, 0.5, 1e-9);
    ASSERT_EQ(boundary.parts.size(), 2u);
    EXPECT_THAT(boundary.parts[0].origin, Near(XYZ(10, 5, 10))) << "on top, where floors are drawn";
    EXPECT_THAT(boundary.parts[0].normal, Near(XYZ(0, 0, -1)));
    EXPECT_NEAR(vecLength(boundary.parts[0].outline.getAreaVector()), 200, 1e-9) << "without its hole";

    // It rises by 3 feet on 4, and is half a foot thick at right angles.
    Roof& roof = s.add<Roof>(s.roofType, {rectangle(0, 0, 4, 6)});
    s.addArrow(roof, {0, 1, 0}, {4, 1, 0}, 0, 3);
    ASSERT_TRUE(canSupportHostBoundary(roof, boundary));
    EXPECT_NEAR(boundary.thickness, 0.5, 1e-9);
    double area = 0;
    ASSERT_EQ(computeRoofProjectedArea(roof, area), 0);
    // This is 4 * 6 as seen from above; along the slope it would be 5 * 6 = 30.
    EXPECT_NEAR(area, 24, 1e-9);

    EXPECT_FALSE(canSupportHostBoundary(s.add<Ceiling>(s.ceilingType, outlines), boundary));
    EXPECT_FALSE(canSupportHostBoundary(s.add<FaceRoof>(s.roofType, outlines), boundary));
    EXPECT_NE(computeRoofProjectedArea(s.add<Floor>(s.floorType, outlines), area), 0);
}

}  // namespace
