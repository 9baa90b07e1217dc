#include <gmock/gmock.h>

#include "host/document/model/Transaction.h"
#include "host/elements/components/Sweeps.h"
#include "tests/host/elements/components/ComponentHeaders.h"

namespace {

// Adds an empty sketch perpendicular to the path's first curve, at a position from 0 (its start) to 1.
Sketch& addSketchAcross(ADocument& document, const Sketch& path, double position) {
    const ProfileRefPlane& across =
        document.add(std::make_unique<ProfileRefPlane>(SweepPath{.sketchId = path.getId()}, 0, position));
    return document.add(std::make_unique<Sketch>(document.add(std::make_unique<SketchPlane>(across.getId())).getId()));
}

Sketch* draw(ADocument& document, std::initializer_list<XYZ> corners) {
    const CurveLoop loop[] = {CurveLoop::polygon(corners)};
    return createSketchForCurveLoops(document, loop);
}

}    // namespace

TEST(BlendElem, MakesAnObliquePrism) {
    ADocument document;
    const Sketch* bottom = draw(document, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}});
    const Sketch* top = draw(document, {{0, 3, 0}, {2, 3, 0}, {2, 4, 0}, {0, 4, 0}});
    BlendElem& blend = document.add(std::make_unique<BlendElem>(bottom->getId(), top->getId()));
    blend.setBlendParam(1, 4);
    ASSERT_EQ(blend.makeConsistent(), 0);
    ASSERT_TRUE(blend.getGeometry());
    EXPECT_NEAR(blend.getGeometry()->getVolume(), 8, 1e-9);
    BBox box;
    ASSERT_EQ(blend.getGeometry()->computeBBoxes(box), 0);
    EXPECT_TRUE(vecAlmostEqual(box.max, {2, 4, 4}));
}

TEST(GenSweep, ReportsWhatIsWrongWithItsSketch) {
    ADocument document;
    Sketch& sketch = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
    const ExtrusionElem& prism = document.add(std::make_unique<ExtrusionElem>(sketch.getId(), 0, 1));
    EXPECT_EQ(prism.checkSketchValidity(), kSketchEmpty);
    ASSERT_EQ(addCurveLoopToSketch(CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}}), sketch), 0);
    EXPECT_EQ(prism.checkSketchValidity(), 0);
    ASSERT_EQ(addCurveLoopToSketch(CurveLoop::polygon({{2, 2, 0}, {6, 2, 0}, {6, 3, 0}, {2, 3, 0}}), sketch), 0);
    EXPECT_EQ(prism.checkSketchValidity(), kSketchCrosses);
    sketch.addCurve(GLine({9, 9, 0}, {9, 10, 0}));
    EXPECT_EQ(prism.checkSketchValidity(), kSketchOpen);
    EXPECT_EQ(document.regenerate(RegenerateOptions("test")), 1);
}

// The curves of a family's sketch become elements only when their ids are requested, unless the family is being edited.
// This must have no other effect.
TEST(ExtrusionElem, FollowsCurvesThatBecomeElementsLater) {
    for (const bool isUndone : {true, false}) {
        ADocument document;
        Sketch& sketch = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
        sketch.moveToFamily(document.add(std::make_unique<Family>("Rail", OST_GenericModel)).getId());
        ASSERT_EQ(addCurveLoopToSketch(CurveLoop::polygon({{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}}), sketch), 0);
        ExtrusionElem& rail = document.add(std::make_unique<ExtrusionElem>(sketch.getId(), 0, 1));
        const GRep* const graphics = rail.getGRep();
        std::vector<ElementId> sides;
        {
            Transaction transaction(document);
            sides = sketch.getCurveIds();
            EXPECT_EQ(rail.getGRep(), graphics);    // requesting the ids changes nothing
            ASSERT_EQ(rail.setSize(DrawnSize::Width, 3), 0);
            EXPECT_NEAR(rail.getGeometry()->getVolume(), 3, 1e-9);
            if (!isUndone) transaction.commit();
        }
        EXPECT_NEAR(rail.getGeometry()->getVolume(), isUndone ? 2 : 3, 1e-9);
        EXPECT_EQ(sketch.getCurveIds(), sides);
        ASSERT_EQ(document.deleteElementAndChildren(sketch.getId()), 0);
        for (const ElementId side : sides) EXPECT_FALSE(document.getElement(side));
    }
}

// A program that draws in a family can ask the document for the new elements right afterwards.
TEST(Sketch, CreatesElementsAtOnceInTheEditedFamily) {
    ADocument document;
    ASSERT_EQ(document.setOwnerFamilyId(document.add(std::make_unique<Family>("Rail", OST_GenericModel)).getId()), 0);
    const UndoMgrInterface changes(document);
    ASSERT_TRUE(draw(document, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}}));
    EXPECT_EQ(std::ranges::count_if(changes.getNewElements(),
                                    [&](ElementId id) { return document.getElementAs<CurveElem>(id); }),
              4);
}

TEST(ExtrusionElem, KeepsItsCurvesWhenItsMoveToAnotherFamilyIsUndone) {
    ADocument document;
    const ElementId ownFamily = document.add(std::make_unique<Family>("Own", OST_GenericModel)).getId();
    const ElementId otherFamily = document.add(std::make_unique<Family>("Other", OST_GenericModel)).getId();
    Sketch& sketch = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
    sketch.moveToFamily(ownFamily);
    ASSERT_EQ(addCurveLoopToSketch(CurveLoop::polygon({{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}}), sketch), 0);
    const ExtrusionElem& rail = document.add(std::make_unique<ExtrusionElem>(sketch.getId(), 0, 1));
    {
        const Transaction undone(document);
        ASSERT_EQ(registerElementWithFamily(document, otherFamily, rail.getId()), 0);
    }
    ASSERT_EQ(document.deleteElementAndChildren(otherFamily), 0);
    ASSERT_TRUE(rail.getGeometry());
    EXPECT_NEAR(rail.getGeometry()->getVolume(), 2, 1e-9);
}

TEST(RevolutionElem, RevolvesItsSketchAboutTheAxis) {
    ADocument document;
    Sketch* sketch = draw(document, {{3, 0, 0}, {4, 0, 0}, {4, 0, 2}, {3, 0, 2}});
    const ElementId axis = sketch->addCurve(GLine({0, 0, 0}, {0, 0, 1}))->getId();
    RevolutionElem& ring = document.add(std::make_unique<RevolutionElem>(sketch->getId(), 0, 2 * kPi));
    EXPECT_NE(ring.makeConsistent(), 0);
    ASSERT_EQ(ring.setAxisOfRotation(axis), 0);
    ASSERT_EQ(ring.makeConsistent(), 0);
    EXPECT_NEAR(ring.getGeometry()->getVolume(), kPi * (16 - 9) * 2, 1e-6);
    ring.setAngle(1, kPi / 2);
    EXPECT_NEAR(ring.getGeometry()->getVolume(), kPi * (16 - 9) / 2, 1e-6);
    BBox box;
    ASSERT_EQ(ring.getGeometry()->computeBBoxes(box), 0);
    EXPECT_NEAR(box.max.y, 4, 1e-9);    // it turns counter-clockwise about the axis
}

TEST(SweepElem, SweepsItsProfileAlongThePath) {
    ADocument document;
    // The path runs ten feet along x, then ten along y, at a height of five feet.
    Sketch& path =
        document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane({0, 0, 1}, {0, 0, 5})).getId()));
    ASSERT_TRUE(path.addCurve(GLine({0, 0, 5}, {10, 0, 5})) && path.addCurve(GLine({10, 0, 5}, {10, 10, 5})));

    // The profile is two feet wide and half a foot high, and drawn in the middle of the first line.
    Sketch& profileSketch = addSketchAcross(document, path, 0.5);
    ASSERT_EQ(
        addCurveLoopToSketch(CurveLoop::polygon({{5, -1, 5}, {5, 1, 5}, {5, 1, 5.5}, {5, -1, 5.5}}), profileSketch), 0);
    // A family has the same profile, drawn one foot to the side.
    Family& family = document.add(std::make_unique<Family>("Profile", OST_GenericModel));
    const XYZ corners[] = {{0, 0, 0}, {2, 0, 0}, {2, 0.5, 0}, {0, 0.5, 0}};
    for (int i = 0; i < 4; ++i) {
        const auto& side = document.add(
            std::make_unique<CurveElem>(std::make_unique<GLine>(corners[i], corners[(i + 1) % 4]), ElementId()));
        registerElementWithFamily(document, family.getId(), side.getId());
    }

    struct Case {
        const char* name;
        SweepProfile profile;
    };
    const Case cases[] = {
        {"of a sketch", {.sketchId = profileSketch.getId()}},
        {"of a family", {.symbolId = family.createSymbol().getId(), .offset = {-1, 0}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const SweepElem& sweep =
            document.add(std::make_unique<SweepElem>(SweepPath{.sketchId = path.getId()}, c.profile));
        ASSERT_EQ(const_cast<SweepElem&>(sweep).makeConsistent(), 0);
        EXPECT_NEAR(sweep.getGeometry()->getVolume(), 20, 1e-6);
        BBox box;
        ASSERT_EQ(sweep.getGeometry()->computeBBoxes(box), 0);
        EXPECT_TRUE(vecAlmostEqual(box.min, {0, -1, 5}, 1e-6));
        EXPECT_TRUE(vecAlmostEqual(box.max, {11, 10, 5.5}, 1e-6));
    }
}

TEST(SweptBlendElem, GoesFromOneProfileToTheOther) {
    ADocument document;
    Sketch& path = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
    ASSERT_TRUE(path.addCurve(GLine({0, 0, 0}, {6, 0, 0})));
    const auto addSquare = [&](int end, double halfWidth) {
        Sketch& sketch = addSketchAcross(document, path, end);
        const double x = 6 * end;
        const CurveLoop square = CurveLoop::polygon({{x, -halfWidth, -halfWidth},
                                                     {x, halfWidth, -halfWidth},
                                                     {x, halfWidth, halfWidth},
                                                     {x, -halfWidth, halfWidth}});
        EXPECT_EQ(addCurveLoopToSketch(square, sketch), 0);
        return SweepProfile{.sketchId = sketch.getId()};
    };
    SweptBlendElem& frustum = document.add(
        std::make_unique<SweptBlendElem>(SweepPath{.sketchId = path.getId()}, addSquare(0, 1), addSquare(1, 0.5)));
    ASSERT_EQ(frustum.makeConsistent(), 0);
    EXPECT_NEAR(frustum.getGeometry()->getVolume(), 6. / 3 * (4 + 1 + 2), 1e-6);
}

TEST(GeomCombination, CutsItsSolids) {
    ADocument document;
    const TableFamily table(document);
    const ElementId family = table.family.getId(), foot = table.foot.getId(), top = table.top.getId();
    ExtrusionElem& hole = addBox(document, table.family, {0.5, 0.5, -1}, {9, 9, 9});
    EXPECT_NE(cutGenSweepsInFamily(document, family, {{foot, {hole.getId()}}}), 0);    // not a void yet
    hole.setCutting(true);
    ASSERT_EQ(cutGenSweepsInFamily(document, family, {{foot, {hole.getId()}}}), 0);
    EXPECT_NEAR(table.foot.getGeometry()->getVolume(), 3 * 0.75, 1e-6);
    EXPECT_NEAR(table.top.getGeometry()->getVolume(), 4, 1e-6);
    EXPECT_NEAR(table.symbol.getGRep()->getVolume(), 3 * 0.75 + 4, 1e-6);

    ASSERT_EQ(cutGenSweepsInFamily(document, family, {{top, {hole.getId()}}}), 0);
    EXPECT_NEAR(table.top.getGeometry()->getVolume(), 4 - 3.5 * 1.5 * 0.5, 1e-6);
    const ElementId both[] = {foot, top};
    uncombineFamilyElements(document, both);
    EXPECT_NEAR(table.symbol.getGRep()->getVolume(), TableFamily::kVolume, 1e-6);
}
