#include "ExporterIFCUtils.h"
#include "tests/host/elements/shells/SlabBuilding.h"

namespace {

TEST(Roofs, ReturnTheirProjectedArea) {
    SlabBuilding s;
    Roof& roof = s.add<Roof>(s.roofType, {rectangle(0, 0, 4, 6)});
    s.addSlopeArrow(roof, {0, 1, 0}, {4, 1, 0}, 0, 3);
    EXPECT_NEAR(ExporterIFCUtils::computeRoofProjectedArea(&roof), 24, 1e-9);
    EXPECT_EQ(ExporterIFCUtils::computeRoofProjectedArea(&s.add<Floor>(s.floorType, {rectangle(0, 0, 4, 6)})), 0);
}

}    // namespace
