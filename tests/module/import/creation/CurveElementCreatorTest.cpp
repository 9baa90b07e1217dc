/*
 * Checks how CurveElementCreator turns a curve into a CurveElem, either in the model or in the
 * plan view of a level. The fixture registers a level at height 20, and makeCreator() ties each
 * curve to it by creator id, so the level's element need not exist yet. Two tests add creators to
 * the set, run create() and look up the results by the same ids. The last one only compares
 * creators with each other and creates nothing.
 */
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
    // The caller still owns the result, and can set a line style or sketch plane before it hands
    // the creator to the set.
    std::unique_ptr<CurveElementCreator> makeCreator(const GCurve& curve, Place place) {
        auto creator = std::make_unique<CurveElementCreator>(curve, place);
        creator->setLevelCreatorId(kStorey);
        return creator;
    }

    static constexpr ElementCreatorId kStorey = 7;
};

TEST_F(CurveCreators, DrawOnTheirLevelOrTheirPlane) {
    const GLine line({0, 0, 20}, {10, 0, 20});
    set.addCreator(1, makeCreator(line, Place::Model));
    auto inPlan = makeCreator(line, Place::PlanView);
    inPlan->setLineStyleId(ElementId(12));
    // The inner addCreator() returns the id 3, which the curve then refers to. The curve itself
    // has the lower id 2, so the test also covers a curve that is listed before the plane it
    // needs.
    inPlan->setSketchPlaneCreatorId(
        set.addCreator(3, std::make_unique<SketchPlaneElementCreator>(Plane({0, 1, 0}, {}))));
    set.addCreator(2, std::move(inPlan));
    create();

    const ElementId level = set.findElementId(kStorey);
    const CurveElem *modelCurve = find<CurveElem>(1), *planCurve = find<CurveElem>(2);
    ASSERT_TRUE(modelCurve && planCurve);
    EXPECT_EQ(modelCurve->getAssocLevelId(), level);
    EXPECT_FALSE(modelCurve->isElementViewSpecific());
    // No sketch plane was set for the model curve, so it has to get one at the height of its
    // level, which is 20.
    EXPECT_EQ(document->getElementAs<SketchPlane>(modelCurve->getSketchPlaneId())->getPlane().getOrigin(),
              XYZ(0, 0, 20));
    // A plan curve belongs to the view that the set's storeys hold for the level, whereas the
    // model curve above belongs to no view.
    EXPECT_EQ(planCurve->getOwnerDBViewId(), set.getStoreys().getPlan(level).view);
    EXPECT_EQ(planCurve->getSketchPlaneId(), set.findElementId(3));
    EXPECT_EQ(planCurve->getGStyleId(), ElementId(12));
}

TEST_F(CurveCreators, OfInvalidCurvesFailWithoutAffectingOthers) {
    // Creator 1 has two coinciding ends and creator 3 has a coordinate that is not a number. Only
    // creator 4 is an ordinary line, and it comes last to show that the failures before it do not
    // stop the run.
    set.addCreator(1, makeCreator(GLine({1, 1, 20}, {1, 1, 20}), Place::Model));
    set.addCreator(2, makeCreator(GLine(false, {1, 1, 20}, {1, 0, 0}), Place::Model));
    set.addCreator(3, makeCreator(GLine({0, 0, 20}, {std::nan(""), 0, 20}), Place::Model));
    set.addCreator(4, makeCreator(GLine({0, 0, 20}, {1, 0, 20}), Place::Model));
    create();
    EXPECT_EQ(document->getElements<CurveElem>().size(), 1u);
    EXPECT_TRUE(find<CurveElem>(4));
}

TEST_F(CurveCreators, AreEqualWhateverTheirDirection) {
    // Both halves run between (5, 0, 0) and (-5, 0, 0), but one passes through (0, 5, 0) and the
    // other through (0, -5, 0). A comparison that ignores direction therefore has to look at more
    // than the ends.
    const GArc upperHalf({0, 0, 0}, 5, {1, 0, 0}, {0, 1, 0}, 0, kPi),
        lowerHalf({0, 0, 0}, 5, {1, 0, 0}, {0, 1, 0}, kPi, 2 * kPi);
    const GLine line({0, 0, 0}, {5, 0, 0}), reversed({5, 0, 0}, {0, 0, 0}), longer({0, 0, 0}, {6, 0, 0});
    EXPECT_TRUE(makeCreator(line, Place::Model)->isEqual(*makeCreator(reversed, Place::Model)));
    EXPECT_FALSE(makeCreator(line, Place::Model)->isEqual(*makeCreator(line, Place::PlanView)));
    EXPECT_FALSE(makeCreator(line, Place::Model)->isEqual(*makeCreator(longer, Place::Model)));
    EXPECT_FALSE(makeCreator(upperHalf, Place::Model)
                     ->isEqual(*makeCreator(lowerHalf, Place::Model)));    // although both have the same ends
}

}    // namespace
