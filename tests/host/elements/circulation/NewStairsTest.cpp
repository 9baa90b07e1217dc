#include <gmock/gmock.h>

#include "host/document/display/GGroup.h"
#include "host/elements/circulation/NewStairs.h"
#include "host/elements/sketch/DatumPlane.h"

namespace {

struct Part {
    int kind;    // 54 for flights and landings, 60 for stringers
    double volume;
    BBox box;
};

std::vector<Part> getParts(const Element& stairs) {
    std::vector<Part> parts;
    forEachNode(*stairs.getGRep(), [&](const GNode& node, const Trf&) {
        if (node.getGNodeType() != GNodeType::BRep) return;
        const auto& solid = static_cast<const Geometry&>(node);
        Part& part = parts.emplace_back(solid.faces()[0].getHist().kind, solid.getVolume());
        EXPECT_EQ(solid.computeBBoxes(part.box), 0);
        EXPECT_TRUE(solid.getFacets().getBoundaries().empty());
    });
    return parts;
}

double getEnclosedArea(const ADocument& document, std::vector<ElementId> curves) {
    std::vector<std::unique_ptr<GCurve>> copies;
    for (const ElementId id : curves) copies.push_back(document.getElementAs<CurveElem>(id)->getCurve()->copy());
    std::vector<CurveLoop> closed;
    chainCurves(std::move(copies), closed);
    return closed.size() == 1 ? std::abs(closed[0].getAreaVector().z) : 0;
}

}    // namespace

TEST(NewStairs, HaveTwoRunsWithALandingBetween) {
    ADocument document;
    const Level& level = document.add(std::make_unique<Level>("Level", 10));
    const auto& type =
        document.add(std::make_unique<StairsAttributes>("Stairs", StairsAttributes::Values{.stringerPosition = 1}));
    StairsLayout layout{.start = {0, 0, 10},
                        .direction = {0, 1, 0},
                        .width = 4,
                        .riserHeight = 0.5,
                        .treadDepth = 1,
                        .treadThickness = 0.1,
                        .risersOfRuns = {4, 4},
                        .landingLength = 3,
                        .numStoreys = 2};
    const Stairs_Legacy* stairs = makeNewStairs(document, type, layout, level.getId());
    ASSERT_TRUE(stairs);
    EXPECT_EQ(stairs->countTotalNumberOfRisersInRuns(), 8);
    EXPECT_DOUBLE_EQ(stairs->get().height, 4);
    EXPECT_EQ(stairs->get().numStoreys, 2);

    // Side area of a flight: three treads, 0.5 to 1.5 high, and the board of the last riser, less the triangle below
    // the underside.
    const double treadArea = 0.5 * (1 + 2 + 3), boardArea = 0.1 * 0.5;
    const double lowerFlightArea = treadArea + boardArea - 1.4 * 2.8 / 2,
                 upperFlightArea = treadArea + boardArea - (1.4 - 0.1) / 2 * 3;
    const std::vector<Part> parts = getParts(*stairs);
    ASSERT_EQ(parts.size(), 7u);
    struct ExpectedPart {
        std::size_t index;
        int kind;
        double volume, bottom, top, fromY, toY;
    };
    for (const ExpectedPart& expected : {ExpectedPart{0, 54, 4 * lowerFlightArea, 10, 11.9, 0, 3.1},
                                         {3, 54, 4 * 3 * 0.1, 11.9, 12, 3, 6},
                                         {4, 54, 4 * upperFlightArea, 11.9, 13.9, 6, 9.1},
                                         {1, 60, 0.1 * ((0.5 + 2) / 2 * 3 - 1.4 * 2.8 / 2), 10, 12, 0, 3}}) {
        SCOPED_TRACE(expected.index);
        const Part& part = parts[expected.index];
        EXPECT_EQ(part.kind, expected.kind);
        EXPECT_NEAR(part.volume, expected.volume, 1e-9);
        EXPECT_NEAR(part.box.min.z, expected.bottom, 1e-9);
        EXPECT_NEAR(part.box.max.z, expected.top, 1e-9);
        EXPECT_NEAR(part.box.min.y, expected.fromY, 1e-9);
        EXPECT_NEAR(part.box.max.y, expected.toY, 1e-9);
    }
    // In plan, boundaries and risers form a closed loop around each part.
    const StairsRun &lower = stairs->get().runs[0], &upper = stairs->get().runs[1];
    const auto& [left, right] = stairs->get().boundaryIds;
    EXPECT_NEAR(getEnclosedArea(document, {lower.boundaryIds[0], lower.boundaryIds[1], lower.riserIds.front(),
                                           lower.riserIds.back()}),
                12, 1e-9);
    EXPECT_NEAR(getEnclosedArea(document, {left[1], right[1], lower.riserIds.back(), upper.riserIds.front()}), 12,
                1e-9);

    layout.riserHeight = 0;
    EXPECT_FALSE(makeNewStairs(document, type, layout, level.getId()));
}

TEST(NewRamps, HaveTheSlopeAndShapeOfTheirType) {
    ADocument document;
    const Level& level = document.add(std::make_unique<Level>("Level", 0));
    for (const RampSym::Shape shape : {RampSym::Thick, RampSym::Solid}) {
        SCOPED_TRACE(shape);
        const auto& type = document.add(std::make_unique<RampSym>("Ramp", shape, 0.5, 0.1));
        const Stairs_Legacy* ramp = makeNewRamp(
            document, type,
            {.direction = {1, 0, 0}, .width = 4, .treadDepth = 1, .risersOfRuns = {10, 10}, .landingLength = 5},
            level.getId());
        ASSERT_TRUE(ramp && ramp->isRamp());
        const std::vector<Part> parts = getParts(*ramp);
        ASSERT_EQ(parts.size(), 3u);
        const bool isSolid = shape == RampSym::Solid;
        EXPECT_NEAR(parts[0].volume, 4 * 10 * 0.5, 1e-9);
        EXPECT_NEAR(parts[1].volume, 4 * 5 * (isSolid ? 1 : 0.5), 1e-9);
        EXPECT_NEAR(parts[2].volume, 4 * 10 * (isSolid ? 1.5 : 0.5), 1e-9);
        EXPECT_NEAR(parts[2].box.max.z, 2, 1e-9);
        EXPECT_NEAR(ramp->getHeightAtRiser(20), 2, 1e-9);
    }
}

// The railing takes its level from the stairs.
TEST(NewStairs, MoveWithTheirLevelIncludingRailingAndSketch) {
    ADocument document;
    Level& level = document.add(std::make_unique<Level>("Level", 10));
    const auto& type = document.add(std::make_unique<StairsAttributes>("Stairs", StairsAttributes::Values{}));
    const StairsLayout layout{.start = {0, 0, 10},
                              .direction = {0, 1, 0},
                              .width = 4,
                              .riserHeight = 0.5,
                              .treadDepth = 1,
                              .treadThickness = 0.1,
                              .risersOfRuns = {4}};
    const Stairs_Legacy& stairs = *makeNewStairs(document, type, layout, level.getId());
    auto bars = std::make_unique<GRep>();
    bars->attachSubNode(stairs.getGeometry()->copy());
    const BaseRailing& railing = document.add(std::make_unique<BaseRailing>(std::move(bars), stairs.getId()));
    ASSERT_EQ(document.regenerate(RegenerateOptions("test")), 0);
    level.setElevation(13);
    for (const Element* const element : {static_cast<const Element*>(&stairs), static_cast<const Element*>(&railing)}) {
        ASSERT_TRUE(element->getGeometry());
        EXPECT_NEAR(getParts(*element)[0].box.min.z, 13, 1e-9);
    }
    EXPECT_NEAR(document.getElementAs<CurveElem>(stairs.get().runs[0].walkingLineId)->getCurve()->getEnd(0).z, 13,
                1e-9);
}
