#include <gmock/gmock.h>

#include "host/elements/shells/CurtainElements.h"
#include "tests/host/elements/shells/Building.h"

TEST(CurtainElement, IsMovedAndDeletedWithItsParts) {
    Building b;
    auto bar = std::make_shared<Geometry>();
    const CurveLoop profile = CurveLoop::polygon({{0, 0, 0}, {0.2, 0, 0}, {0.2, 0.2, 0}, {0, 0.2, 0}});
    bar->extrudeCurveLoops({&profile, 1}, {0, 0, 1}, 10);
    const MullionBase& mullion = b.document.add(std::make_unique<MullionBase>(bar));
    const CurtainGridLine& line = b.document.add(std::make_unique<CurtainGridLine>(std::vector{mullion.getId()}));
    const VWall& panel = b.addWall({0, 0, 10}, {10, 0, 10});
    CurtainElement& curtain = b.document.add(std::make_unique<CurtaSystem>(b.level.getId()));
    curtain.setCurtainGrids({{.panelIds = {panel.getId()}, .gridLineIds = {line.getId()}}});

    ASSERT_TRUE(curtain.getGRep());
    EXPECT_EQ(curtain.getGRep()->getGeometry(), nullptr) << "only its parts have a shape";
    ASSERT_EQ(curtain.numCGDrivers(), 1);
    EXPECT_THAT(curtain.getCurtainGrid(0)->getAllPanelIds(), testing::ElementsAre(panel.getId()));
    const auto* storedLine =
        b.document.getElementAs<CurtainGridLine>(curtain.getCurtainGrid(0)->getAllGridLineIds()[0]);
    EXPECT_NEAR(volumeOf(*b.document.getElement(storedLine->getMullionIds()[0])), 0.4, 1e-9);

    b.level.setElevation(b.level.getElevation() + 3);
    BBox box;
    ASSERT_EQ(mullion.getGRep()->getBBox(box), 0);
    EXPECT_NEAR(box.min.z, 3, 1e-9) << "it moves with the level";

    ASSERT_EQ(curtain.moveBy(Trf({0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {5, 0, 1})), 0);
    ASSERT_EQ(mullion.getGRep()->getBBox(box), 0);
    EXPECT_TRUE(vecAlmostEqual(box.min, {4.8, 0, 4}));
    expectBox(panel, {4.5, 0, 14}, {5.5, 10, 22});

    const ElementId mullionId = mullion.getId(), lineId = line.getId(), panelId = panel.getId();
    b.document.deleteElementAndChildren(curtain.getId());
    EXPECT_FALSE(b.document.getElement(mullionId) || b.document.getElement(lineId) || b.document.getElement(panelId))
        << "its parts are deleted with it";
}
