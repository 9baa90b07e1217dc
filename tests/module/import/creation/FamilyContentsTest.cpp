/*
 * Checks the two searches that find the extrusion and the reference level sketch plane of a
 * family. The document is filled step by step, and the searches run first on an empty family, then
 * with a misleading candidate next to the right one, and finally with ids that fit nothing.
 */
#include "module/import/creation/FamilyContents.h"

#include <gtest/gtest.h>

#include "host/sketch/DBView.h"
#include "tests/host/components/Samples.h"

namespace {

TEST(FamilyContents, AreFoundByWhatTheyAreFor) {
    ADocument document;
    const Family& family = document.add(std::make_unique<Family>("Bench", OST_Furniture));
    EXPECT_EQ(findFamilyExtrusionElement(document, family.getId()), kNoElement);
    EXPECT_EQ(findReferenceLevelSketchPlane(document, family.getId()).sketchPlane, kNoElement);

    // The cutting box is added first, so a search that simply took the first extrusion would
    // return it instead of the seat.
    addBox(document, family, {0, 0, 0}, {1, 1, 1}).setCutting(true);
    const ElementId seat = addBox(document, family, {0, 0, 0}, {4, 1, 1}).getId();
    EXPECT_EQ(findFamilyExtrusionElement(document, family.getId()), seat);

    ReferenceLevel ground;
    // `ground` is overwritten on each pass and ends up with the level at height 0. The level at 10
    // is made first, so the order of creation cannot lead to the right answer.
    for (const double height : {10., 0.}) {
        ground.level = document.add(std::make_unique<Level>("Level", height)).getId();
        ground.view = DBViewPlan::create(document, ground.level, "Plan")->getId();
        ground.sketchPlane = document.add(std::make_unique<SketchPlane>(ground.view)).getId();
        registerElementWithFamily(document, family.getId(), ground.sketchPlane);
    }
    const ReferenceLevel found = findReferenceLevelSketchPlane(document, family.getId());
    EXPECT_EQ(found.sketchPlane, ground.sketchPlane);
    EXPECT_EQ(found.view, ground.view);
    EXPECT_EQ(found.level, ground.level);

    // An id of something other than a family, or of no element, gives an empty result.
    EXPECT_EQ(findFamilyExtrusionElement(document, seat), kNoElement);
    EXPECT_EQ(findReferenceLevelSketchPlane(document, kNoElement).view, kNoElement);
}

}  // namespace
