#include "module/import/creation/families/ReferenceLevel.h"

#include <gtest/gtest.h>

#include "host/elements/components/NewFamily.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"

namespace {

TEST(ReferenceLevelTest, HasViewAndSketchPlane) {
    ADocument document;
    const Family& family = createEmptyFamilyOfCategoryInDocument(document, OST_Furniture, "Bench");
    const ReferenceLevel level = findReferenceLevelSketchPlane(document, family.getId());
    EXPECT_EQ(level.level, family.getDummyRefId(0));
    EXPECT_EQ(document.getElementAs<DBViewPlan>(level.view)->getAssocLevelId(), level.level);
    EXPECT_EQ(document.getElementAs<SketchPlane>(level.sketchPlane)->getPlaneOwnerId(), level.view);

    EXPECT_EQ(findReferenceLevelSketchPlane(document, kNoElement).view, kNoElement);
}

TEST(ReferenceLevelTest, IsAtHeightZero) {
    ADocument document;
    const Family& family = document.add(std::make_unique<Family>("Bench", OST_Furniture));
    ElementId sketchPlane;
    for (const double height : {10., 0.}) {
        const ElementId level = document.add(std::make_unique<Level>("Level", height)).getId();
        const ElementId view = DBViewPlan::create(document, level, "Plan")->getId();
        sketchPlane = document.add(std::make_unique<SketchPlane>(view)).getId();
        registerElementWithFamily(document, family.getId(), sketchPlane);
    }
    EXPECT_EQ(findReferenceLevelSketchPlane(document, family.getId()).sketchPlane, sketchPlane);
}

}    // namespace
