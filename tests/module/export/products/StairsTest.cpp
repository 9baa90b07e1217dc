#include "ExporterIFCUtils.h"
#include "host/elements/circulation/NewStairs.h"
#include "host/elements/sketch/DatumPlane.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using testing::DoubleNear;
using testing::ElementsAre;

double getVolume(const std::vector<GNode*>& nodes) {
    double volume = 0;
    for (const GNode* node : nodes) volume += dynamic_cast<const Geometry&>(*node).getVolume();
    return volume;
}
std::vector<double> getVolumes(const std::vector<std::vector<GNode*>>& parts) {
    std::vector<double> volumes;
    for (const std::vector<GNode*>& part : parts) volumes.push_back(getVolume(part));
    return volumes;
}

class StairComponents : public OpenExport {};

// Exporters may write the parts themselves. Here these are two runs of 4 risers, a landing 3 long, and stringers. Steps
// are 0.5 high, 1 deep and 4 wide.
TEST_F(StairComponents, AreRunsLandingsAndStringers) {
    const Level& level = document.add(std::make_unique<Level>("Level", 0));
    const auto& type =
        document.add(std::make_unique<StairsAttributes>("Stairs", StairsAttributes::Values{.stringerPosition = 1}));
    const StairsLayout layout{.direction = {0, 1, 0},
                              .width = 4,
                              .riserHeight = 0.5,
                              .treadDepth = 1,
                              .treadThickness = 0.1,
                              .risersOfRuns = {4, 4},
                              .landingLength = 3};
    const OwnerReturn<IFCLegacyStairOrRamp> parts = ExporterIFCUtils::getLegacyStairOrRampComponents(
        exporter, makeNewStairs(document, type, layout, level.getId()));
    ASSERT_TRUE(parts);

    // The cross section of a run: three steps, 0.5 to 1.5 high, and the board that forms the last riser, less what is
    // below the sloping underside.
    const double stepSectionArea = 0.5 * (1 + 2 + 3), boardSectionArea = 0.1 * 0.5;
    const double lowerRunSectionArea = stepSectionArea + boardSectionArea - 1.4 * 2.8 / 2,
                 upperRunSectionArea = stepSectionArea + boardSectionArea - (1.4 - 0.1) / 2 * 3;
    EXPECT_THAT(getVolumes(parts->getRunGeometries()),
                ElementsAre(DoubleNear(4 * lowerRunSectionArea, 1e-9), DoubleNear(4 * upperRunSectionArea, 1e-9)));
    EXPECT_THAT(getVolumes(parts->getLandingGeometries()), ElementsAre(DoubleNear(4 * 3 * 0.1, 1e-9)));
    EXPECT_EQ(parts->getStringerGeometries().size(), 4u);
    EXPECT_THAT(parts->getNumberOfRisers(), ElementsAre(4, 4));
    EXPECT_EQ(parts->getBoundaryRepresentations().size(), 3u);
}

}    // namespace
