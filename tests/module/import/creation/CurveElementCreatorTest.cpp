#include "module/import/creation/CurveElementCreator.h"

#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "module/import/creation/LevelElementCreator.h"
#include "tests/module/import/creation/CreatorTest.h"

namespace {

using Place = CurveElementCreator::Place;

class CurveCreators : public CreatorTest {
protected:
    CurveCreators() { set.addCreator(kStorey, std::make_unique<LevelElementCreator>("Attic", 20, "")); }
    std::unique_ptr<CurveElementCreator> draw(const GCurve& curve, Place place) {
        auto creator = std::make_unique<CurveElementCreator>(curve, place);
        creator->setLevelCreatorId(kStorey);
        return creator;
    }

    static constexpr ElementCreatorId kStorey = 7;
};

TEST_F(CurveCreators, DrawOnTheirLevelOrTheirPlane) {
    const GLine line({0, 0, 20}, {10, 0, 20});
    set.addCreator(1, draw(line, Place::Model));
    auto inPlan = draw(line, Place::PlanView);
    inPlan->setLineStyleId(ElementId(12));
    inPlan->setSketchPlaneCreatorId(
        set.addCreator(3, std::make_unique<SketchPlaneElementCreator>(Plane({0, 1, 0}, {}))));
    set.addCreator(2, std::move(inPlan));
    create();

    const ElementId level = set.findElementId(kStorey);
    const CurveElem *model = find<CurveElem>(1), *plan = find<CurveElem>(2);
    ASSERT_TRUE(model && plan);
    EXPECT_EQ(model->getAssocLevelId(), level);
    EXPECT_FALSE(model->isElementViewSpecific());
    EXPECT_EQ(document->getElementAs<SketchPlane>(model->getSketchPlaneId())->getPlane().getOrigin(), XYZ(0, 0, 20));
    EXPECT_EQ(plan->getOwnerDBViewId(), set.getStoreys().getPlan(level).view);
    EXPECT_EQ(plan->getSketchPlaneId(), set.findElementId(3));
    EXPECT_EQ(plan->getGStyleId(), ElementId(12));
}

TEST_F(CurveCreators, OfInvalidCurvesFailWithoutAffectingOthers) {
    set.addCreator(1, draw(GLine({1, 1, 20}, {1, 1, 20}), Place::Model));
    set.addCreator(2, draw(GLine(false, {1, 1, 20}, {1, 0, 0}), Place::Model));
    set.addCreator(3, draw(GLine({0, 0, 20}, {std::nan(""), 0, 20}), Place::Model));
    set.addCreator(4, draw(GLine({0, 0, 20}, {1, 0, 20}), Place::Model));
    create();
    EXPECT_EQ(document->getElements<CurveElem>().size(), 1u);
    EXPECT_TRUE(find<CurveElem>(4));
}

TEST_F(CurveCreators, AreEqualWhateverTheirDirection) {
    const GArc arc({0, 0, 0}, 5, {1, 0, 0}, {0, 1, 0}, 0, kPi), rest({0, 0, 0}, 5, {1, 0, 0}, {0, 1, 0}, kPi, 2 * kPi);
    const GLine line({0, 0, 0}, {5, 0, 0}), back({5, 0, 0}, {0, 0, 0}), longer({0, 0, 0}, {6, 0, 0});
    EXPECT_TRUE(draw(line, Place::Model)->isEqual(*draw(back, Place::Model)));
    EXPECT_FALSE(draw(line, Place::Model)->isEqual(*draw(line, Place::PlanView)));
    EXPECT_FALSE(draw(line, Place::Model)->isEqual(*draw(longer, Place::Model)));
    EXPECT_FALSE(draw(arc, Place::Model)->isEqual(*draw(rest, Place::Model)));    // although both have the same ends
}

}    // namespace
