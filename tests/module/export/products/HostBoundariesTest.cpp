#include "ExporterIFCUtils.h"
#include "IFCHostBoundary.h"
#include "tests/host/elements/shells/SlabBuilding.h"
#include "tests/module/common/Near.h"

namespace {

TEST(HostBoundary, ConsistsOfFlatPartsOfOneThickness) {
    SlabBuilding s;
    const std::vector<CurveLoop> outlines{rectangle(0, 0, 20, 10), rectangle(5, 5, 2, 2), rectangle(30, 0, 4, 4)};
    IFCHostBoundary boundary;
    const auto readBoundary = [&](const Element& element) {
        return ExporterIFCUtils::canSupportHostBoundary(&element, 2, &boundary);
    };
    ASSERT_TRUE(readBoundary(s.add<Floor>(s.floorType, outlines)));
    EXPECT_NEAR(boundary.thickness, 2 * 0.5, 1e-9);
    ASSERT_EQ(boundary.parts.size(), 2u);
    EXPECT_THAT(boundary.parts[0].origin, Near(XYZ(10, 5, 10))) << "on top, where floors are drawn";
    EXPECT_THAT(boundary.parts[0].normal, Near(XYZ(0, 0, -1)));
    EXPECT_NEAR(vecLength(boundary.parts[0].outline.getAreaVector()), 200, 1e-9) << "without its hole";

    // The roof rises by 3 feet over 4. Its thickness is perpendicular to its surface.
    Roof& roof = s.add<Roof>(s.roofType, {rectangle(0, 0, 4, 6)});
    s.addSlopeArrow(roof, {0, 1, 0}, {4, 1, 0}, 0, 3);
    ASSERT_TRUE(readBoundary(roof));
    EXPECT_NEAR(boundary.thickness, 2 * 0.5, 1e-9);

    EXPECT_FALSE(readBoundary(s.add<Ceiling>(s.ceilingType, outlines)));
    EXPECT_FALSE(readBoundary(s.add<FaceRoof>(s.roofType, outlines)));
    EXPECT_TRUE(boundary.parts.empty());
}

}    // namespace
