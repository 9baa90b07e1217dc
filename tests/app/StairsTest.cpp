// Stairs and ramps are exported in parts if the kind of each part is known.
#include <gmock/gmock.h>

#include "host/document/display/GGroup.h"
#include "host/elements/circulation/NewStairs.h"
#include "host/elements/sketch/DatumPlane.h"
#include "tests/app/ExportTest.h"

namespace {

using ::testing::ElementsAre;
using ::testing::UnorderedElementsAre;

class StairsExportTest : public ExportTest {
protected:
    StairsExportTest() {
        for (const int storey : {0, 1, 2})
            levels.push_back(
                document->add(std::make_unique<Level>(AString::format("L%d", storey), 2 * storey * kFeetPerMetre))
                    .getId());
    }

    // The stairs are 1 m wide and rise through three storeys of 2 m, each with a landing half way. Risers are 0.2 m
    // high, treads 0.25 m deep and 0.05 m thick.
    const StairsLayout layout{.start = XYZ(3, 4, 0) * kFeetPerMetre,
                              .direction = {0, 1, 0},
                              .width = kFeetPerMetre,
                              .riserHeight = 0.2 * kFeetPerMetre,
                              .treadDepth = 0.25 * kFeetPerMetre,
                              .treadThickness = 0.05 * kFeetPerMetre,
                              .risersOfRuns = {5, 5},
                              .landingLength = kFeetPerMetre,
                              .numStoreys = 3};
    const std::unique_ptr<ADocument> document = createNewProject();
    std::vector<ElementId> levels;
};

TEST_F(StairsExportTest, EachStoreyHasItsParts) {
    const auto& type =
        document->add(std::make_unique<StairsAttributes>("Oak", StairsAttributes::Values{.stringerPosition = 1}));
    ASSERT_TRUE(makeNewStairs(*document, type, layout, levels[0]));
    ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
    expectValid(folder / "out.ifc");
    EXPECT_EQ(count("IFCSTAIR("), 3);
    EXPECT_EQ(count("IFCMEMBER("), 3 * 4);
    EXPECT_THAT(list("out.ifc", "IfcStairFlight", {LevelName, Bottom, Top}),
                UnorderedElementsAre("L0 0.0000 0.9500", "L0 0.9500 1.9500", "L1 2.0000 2.9500", "L1 2.9500 3.9500",
                                     "L2 4.0000 4.9500", "L2 4.9500 5.9500"));
    EXPECT_THAT(list("out.ifc", "IfcSlab", {LevelName, Volume, Top}),
                UnorderedElementsAre("L0 0.05 1.0000", "L1 0.05 3.0000", "L2 0.05 5.0000"));
    // A square metre for each landing, in square feet.
    EXPECT_EQ(count("IFCQUANTITYAREA('GrossArea',$,$,10.7639"), 3);
}

// The faces of one part don't store which kind of part it is.
TEST_F(StairsExportTest, StayWholeWhenAPartIsUnknown) {
    const auto& type = document->add(std::make_unique<StairsAttributes>("Oak", StairsAttributes::Values{}));
    const Stairs_Legacy& original = *makeNewStairs(*document, type, layout, levels[0]);
    auto graphics = std::make_unique<GRep>();
    forEachNode(*original.getGRep(), [&](const GNode& node, const Trf&) {
        const auto* const solid = dynamic_cast<const Geometry*>(&node);
        if (!solid) return;
        std::unique_ptr<Geometry> copy = solid->copy();
        if (graphics->numSubNodes() == 0)
            for (Face& face : copy->faces()) face.setHist({});
        graphics->attachSubNode(std::move(copy));
    });
    document->add(std::make_unique<Stairs_Legacy>(type, original.get(), std::move(graphics)))
        .setAssocLevelId(levels[0]);
    original.getDocument()->getElementAs<Sketch>(original.get().sketchId)->setUserId({});
    ASSERT_EQ(document->deleteElementAndChildren(original.getId()), 0);
    ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
    expectValid(folder / "out.ifc");
    EXPECT_EQ(count("IFCSTAIRFLIGHT("), 0);
    EXPECT_THAT(list("out.ifc", "IfcStair", {LevelName, Bottom, Top}),
                UnorderedElementsAre("L0 0.0000 1.9500", "L1 2.0000 3.9500", "L2 4.0000 5.9500"));
}

// A solid ramp reaches down to the floor everywhere, so heights alone don't distinguish flights from landings. The
// flights of the other ramp rise less than they are thick.
TEST_F(StairsExportTest, SeparatesFlightsAndLandingsOfRamps) {
    struct Case {
        RampSym::Shape shape;
        double thickness, slope;
        std::vector<std::string> flights;
        const char* landing;
    };
    const Case cases[] = {
        {RampSym::Solid, 0.1, 0.1, {"0.2 0.2000", "1.05 0.5000"}, "0.2 0.2000"},
        {RampSym::Thick, 0.2, 0.05, {"0.4 0.1000", "0.6 0.2500"}, "0.2 0.1000"},
    };
    for (const Case& c : cases) {
        const auto& type =
            document->add(std::make_unique<RampSym>("Concrete", c.shape, c.thickness * kFeetPerMetre, c.slope));
        const StairsLayout layout{.direction = {1, 0, 0},
                                  .width = kFeetPerMetre,
                                  .treadDepth = kFeetPerMetre,
                                  .risersOfRuns = {2, 3},
                                  .landingLength = kFeetPerMetre};
        const Stairs_Legacy* const ramp = makeNewRamp(*document, type, layout, levels[0]);
        ASSERT_TRUE(ramp);
        ASSERT_EQ(exportAs(kIFC2x3, *document), 0);
        expectValid(folder / "out.ifc");
        EXPECT_EQ(count("IFCRAMP("), 1);
        EXPECT_THAT(list("out.ifc", "IfcRampFlight", {Volume, Top}), ::testing::UnorderedElementsAreArray(c.flights));
        EXPECT_THAT(list("out.ifc", "IfcSlab", {Volume, Top}), ElementsAre(c.landing));
        ASSERT_EQ(document->deleteElementAndChildren(ramp->getId()), 0);
    }
}

}    // namespace
