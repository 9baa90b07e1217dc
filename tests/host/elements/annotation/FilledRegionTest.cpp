/*
 * Creates filled regions from a face in a plan view and checks their types, area, colour and
 * height. Regions with the same pattern and colour share a type, which is created as needed. The
 * steps build on each other: the level is moved after the area was measured, and deleting the view
 * comes last because it removes the regions.
 */
#include <gmock/gmock.h>

#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/FilledRegion.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"

TEST(FilledRegion, IsAsLargeAsItsFace) {
    ADocument document;
    const Level& level = document.add(std::make_unique<Level>("Level", 3));
    const ElementId view = DBViewPlan::create(document, level.getId(), "Plan")->getId();
    const ElementId bricks =
        document.getStyleSettingsForWrite()->getFillPatternTableForWrite()->add({.name = "Bricks"});
    // The second loop is a hole, so the area is 6 * 4 - 1 * 1 = 23.
    const CurveLoop loops[] = {CurveLoop::polygon({{0, 0, 3}, {6, 0, 3}, {6, 4, 3}, {0, 4, 3}}),
                               CurveLoop::polygon({{1, 1, 3}, {2, 1, 3}, {2, 2, 3}, {1, 2, 3}})};
    Geometry surface;
    const Face* face = surface.addFace(loops, Plane({0, 0, 1}, {0, 0, 3}));
    ASSERT_TRUE(face);

    const FilledRegion* red = createFilledRegion(document, view, bricks, 0x0000ff, *face);
    const FilledRegion* alsoRed = createFilledRegion(document, view, bricks, 0x0000ff, *face);
    const FilledRegion* blue = createFilledRegion(document, view, bricks, 0xff0000, *face);
    ASSERT_TRUE(red && alsoRed && blue);
    EXPECT_EQ(red->getTypeId(), alsoRed->getTypeId());
    EXPECT_NE(red->getTypeId(), blue->getTypeId());
    EXPECT_EQ(blue->getFillPatternId(), bricks);
    ASSERT_TRUE(blue->getGeometry());
    EXPECT_NEAR(blue->getGeometry()->getArea(), 23, 1e-9);
    EXPECT_EQ(blue->getGeometry()->faces()[0].getFilling()->color, 0xff0000u);

    BBox box;
    // The region is tied to the level and has to follow it from 3 to 5. It is flat, so both ends
    // of its box are at that height.
    const_cast<FilledRegion*>(red)->setAssocLevelId(level.getId());
    document.getElementAs<Level>(level.getId())->setElevation(5);
    ASSERT_TRUE(red->getGeometry());
    ASSERT_EQ(red->getGeometry()->computeBBoxes(box), 0);
    EXPECT_NEAR(box.min.z, 5, 1e-9);
    EXPECT_NEAR(box.max.z, 5, 1e-9);

    document.deleteElementAndChildren(view);
    EXPECT_TRUE(document.getElements<FilledRegion>().empty());
    // The boundary curves must not outlive their regions.
    EXPECT_TRUE(document.getElements<CurveElem>().empty());
}
