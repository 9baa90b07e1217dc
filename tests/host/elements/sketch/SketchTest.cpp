#include <gmock/gmock.h>

#include "host/document/display/GGroup.h"
#include "host/document/model/Names.h"
#include "host/document/model/Transaction.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"
#include "tests/SimpleGeometry.h"

using testing::ElementsAre;

// The line is drawn 0.5 ft above its level.
TEST(LevelBoundElem, MovesWithItsLevel) {
    ADocument document;
    Level &level = document.add(std::make_unique<Level>("Level", 3)),
          &other = document.add(std::make_unique<Level>("Other", 20));
    const SketchPlane& plane = document.add(std::make_unique<SketchPlane>(level.getId()));
    CurveElem& line = document.add(
        std::make_unique<CurveElem>(std::make_unique<GLine>(XYZ(0, 0, 3.5), XYZ(1, 0, 3.5)), plane.getId()));
    const auto getHeight = [&] {
        BBox box;
        return line.getGRep()->getBBox(box) == 0 ? box.min.z : -1;
    };
    line.setAssocLevelId(level.getId());
    {
        const Transaction transaction(document);
        level.setElevation(7);
        EXPECT_DOUBLE_EQ(getHeight(), 7.5);
        line.setCurve(std::make_unique<GLine>(XYZ(0, 0, 8), XYZ(1, 0, 8)));
        EXPECT_DOUBLE_EQ(getHeight(), 8);
    }
    EXPECT_DOUBLE_EQ(getHeight(), 3.5);
    level.setElevation(4);
    line.setAssocLevelId(other.getId());    // without moving
    EXPECT_DOUBLE_EQ(getHeight(), 4.5);
    other.setElevation(21);
    EXPECT_DOUBLE_EQ(getHeight(), 5.5);
}

TEST(Levels, HaveViewsAndAreSortedByElevation) {
    ADocument document;
    Level& upper = document.add(std::make_unique<Level>("First floor", 10));
    Level& lower = document.add(std::make_unique<Level>("Ground floor", 0));
    EXPECT_THAT(findAllLevels(document), ElementsAre(&lower, &upper));

    DBViewPlan* plan = DBViewPlan::create(document, upper.getId(), "Plan");
    ASSERT_TRUE(plan);
    EXPECT_EQ(DBViewPlan::create(document, lower.getId(), "plan")->getName(), "plan 2");
    EXPECT_EQ(findDBViewByLevel(document, DBView::FloorPlan, upper.getId()), plan->getId());
    EXPECT_FALSE(DBViewPlan::create(document, ElementId(4711), "Nowhere"));

    const SketchPlane& sketchPlane = document.add(std::make_unique<SketchPlane>(plan->getId()));
    upper.setElevation(12);
    EXPECT_EQ(sketchPlane.getPlane().getOrigin().z, 12);

    const ElementId planId = plan->getId(), sketchPlaneId = sketchPlane.getId();
    document.deleteElementAndChildren(upper.getId());
    EXPECT_FALSE(document.getElement(planId));
    EXPECT_FALSE(document.getElement(sketchPlaneId));
}

TEST(Sketch, ReturnsItsLoopsAndTheCurveOfAFace) {
    ADocument document;
    const CurveLoop loops[] = {rectangle(0, 0, 9, 9, 5), rectangle(1, 1, 2, 2, 5)};
    Sketch* sketch = createSketchForCurveLoops(document, loops);
    ASSERT_TRUE(sketch);
    EXPECT_EQ(sketch->getPlane().getOrigin().z, 5);

    GLine stray(XYZ(20, 0, 5), XYZ(30, 0, 5));
    ASSERT_TRUE(addGCurveToSketchAsCurveElem(stray, *sketch));
    std::vector<CurveLoop> closed, open;
    ASSERT_EQ(sketch->getCurveLoops(closed, &open), 0);
    EXPECT_EQ(closed.size(), 2u);
    EXPECT_EQ(open.size(), 1u);

    // The side face on the hole's second curve refers to the element of that curve.
    Geometry slab;
    ASSERT_EQ(slab.extrudeCurveLoops(closed, {0, 0, 1}, 1), 0);
    const auto side = std::find_if(slab.faces().begin(), slab.faces().end(), [](const Face& f) {
        return f.getHist().kind == FaceHist::Side && f.getPlane().getOrigin().x == 3;
    });
    const auto* element = document.getElementAs<CurveElem>(sketch->getCurveElementIdFromTag(side->getHist().tag));
    ASSERT_TRUE(element);
    EXPECT_EQ(element->getCurve()->getEnd(0), XYZ(3, 1, 5));
    EXPECT_FALSE(element->getGRep());    // it only defines the slab, and isn't displayed
}

TEST(Sketch, ChainsCurvesThatWereDrawnInAnyOrder) {
    ADocument document;
    Sketch& sketch = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
    const XYZ a(0, 0, 0), b(4, 0, 0), c(4, 3, 0), d(0, 3, 0);
    for (const auto& [from, to] : {std::pair(a, b), {d, c}, {d, a}, {c, b}})
        ASSERT_TRUE(sketch.addCurve(GLine(from, to)));
    std::vector<CurveLoop> closed;
    ASSERT_EQ(sketch.getCurveLoops(closed), 0);
    ASSERT_EQ(closed.size(), 1u);
    EXPECT_TRUE(closed[0].isValid());
    EXPECT_NEAR(vecLength(closed[0].getAreaVector()), 12, 1e-12);
}

TEST(Sketch, SeparatesOpenChainsFromClosedLoops) {
    const XYZ a(0, 0, 0), b(4, 0, 0), c(4, 3, 0), d(0, 3, 0), e(0, 9, 0);
    struct Case {
        const char* name;
        std::vector<std::pair<XYZ, XYZ>> lines;
        std::size_t numClosed;
        XYZ start, end;    // of the open chain
    };
    const Case cases[] = {
        {"drawn from the middle", {{b, c}, {d, e}, {b, a}, {c, d}}, 0, a, e},
        {"ending at a loop", {{e, a}, {a, b}, {b, c}, {c, a}}, 1, e, a},
        {"starting at a loop", {{a, e}, {a, b}, {b, c}, {c, a}}, 1, a, e},
    };
    for (const Case& x : cases) {
        SCOPED_TRACE(x.name);
        std::vector<std::unique_ptr<GCurve>> curves;
        for (const auto& [from, to] : x.lines) curves.push_back(std::make_unique<GLine>(from, to));
        std::vector<CurveLoop> closed, open;
        chainCurves(std::move(curves), closed, &open);
        EXPECT_EQ(closed.size(), x.numClosed);
        ASSERT_EQ(open.size(), 1u);
        EXPECT_TRUE(open[0].isValid());
        EXPECT_EQ(open[0].first()->getEnd(0), x.start);
        EXPECT_EQ(open[0].last()->getEnd(1), x.end);
    }
}

// Without the lines that run back and forth, the outlines measure 6 by 3. The last one crosses itself.
TEST(Sketch, RemovesLinesThatAreDrawnBackAndForth) {
    struct Case {
        const char* name;
        std::vector<XYZ> corners;
        int numSides;
        Err err;
    };
    const Case cases[] = {
        {"along a side", {{0, 0, 0}, {6, 0, 0}, {6, 3, 0}, {3, 3, 0}, {3.1, 3, 0}, {0, 3, 0}}, 5, 0},
        {"beyond a corner", {{0, 0, 0}, {6, 0, 0}, {6, 5, 0}, {6, 3, 0}, {0, 3, 0}}, 4, 0},
        {"at the first corner", {{-1, 0, 0}, {6, 0, 0}, {6, 3, 0}, {0, 3, 0}, {0, 0, 0}}, 4, 0},
        {"twice", {{0, 0, 0}, {6, 0, 0}, {6, 5, 0}, {6, 4, 0}, {6, 7, 0}, {6, 3, 0}, {0, 3, 0}}, 4, 0},
        {"across", {{0, 0, 0}, {6, 0, 0}, {0, 3, 0}, {6, 3, 0}}, 4, kSketchCrosses},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        ADocument document;
        const CurveLoop drawn = CurveLoop::polygon(c.corners);
        const Sketch* const sketch = createSketchForCurveLoops(document, {&drawn, 1});
        std::vector<CurveLoop> loops;
        ASSERT_EQ(sketch->getCurveLoops(loops), 0);
        EXPECT_EQ(checkSketch(sketch), c.err);
        EXPECT_EQ(loops[0].numCurves(), c.numSides);
        EXPECT_NEAR(vecLength(loops[0].getAreaVector()), c.err ? 0 : 18, 1e-9);
    }
}

TEST(Sketch, RefusesBadLoopsAndLeavesNothingBehind) {
    ADocument document;
    const std::size_t before = document.getElements<Element>().size();
    const CurveLoop atTwoHeights[] = {rectangle(0, 0, 9, 9, 5), rectangle(1, 1, 2, 2, 6)};
    EXPECT_FALSE(createSketchForCurveLoops(document, atTwoHeights));
    EXPECT_EQ(document.getElements<Element>().size(), before);

    Sketch& sketch = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
    struct Case {
        const char* name;
        CurveLoop loop;
        Err err;
    };
    const Case cases[] = {
        {"with a short curve", rectangle(0, 0, 9, 1e-5), kSketchShortCurve},
        {"off the plane", rectangle(0, 0, 9, 9, 1), kSketchCurveRefused},
        {"leaning", CurveLoop::polygon({{0, 0, 0}, {9, 0, 0}, {9, 9, 9}}), kSketchCurveRefused},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(addCurveLoopToSketch(c.loop, sketch), c.err);
        EXPECT_TRUE(sketch.getCurveIds().empty());
        EXPECT_TRUE(document.getElements<CurveElem>().empty());
    }
}

TEST(CurveElem, RestoresItsCurveAndDataWhenAChangeIsUndone) {
    struct Mark final : CurveUserData {
        std::unique_ptr<CurveUserData> copy() const override { return std::make_unique<Mark>(*this); }
    };
    ADocument document;
    CurveElem& element =
        document.add(std::make_unique<CurveElem>(std::make_unique<GLine>(XYZ(), XYZ(1, 0, 0)), ElementId()));
    element.setUserData(std::make_unique<Mark>());
    {
        Transaction transaction(document);
        element.setCurve(std::make_unique<GLine>(XYZ(), XYZ(5, 0, 0)));
        element.setUserData(nullptr);
    }
    EXPECT_EQ(element.getCurve()->approxLength(), 1);
    EXPECT_TRUE(dynamic_cast<const Mark*>(element.getUserData()));
    EXPECT_EQ(element.getGRep()->numSubNodes(), 1);
}

TEST(Names, ContinueASeries) {
    // clang-format off
    struct Case { const char *name, *next, *stem; };
    const Case cases[] = {
        {"Level",       "Level 1",      "Level"},
        {"Level 1",     "Level 2",      "Level"},
        {"Level 9",     "Level 10",     "Level"},
        {"A3",          "A4",           "A"},
        {"",            " 1",           ""},
        {"99999999999", "991000000000", "99"},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(nextNameInSeries(c.name), c.next);
        EXPECT_EQ(removeAppendedDigits(c.name), c.stem);
    }
    ADocument document;
    document.add(std::make_unique<Level>("Level 2", 0));
    NewItemNumber& numbers = getOrCreateNewItemNumber(document);
    const auto isFree = [&](const AString& name) { return isNameFree<Level>(document, name); };
    EXPECT_EQ(numbers.getNewItemNumber(ElementId(-1), "Level 1", isFree), "Level 1");
    EXPECT_EQ(numbers.getNewItemNumber(ElementId(-1), "Level 1", isFree), "Level 3");
    EXPECT_EQ(&getOrCreateNewItemNumber(document), &numbers);
}

TEST(Sketch, ChangesItsWidthAndKeepsTheShapeOfItsSides) {
    struct Case {
        const char* name;
        CurveLoop loop;
        double width;
        bool isPossible;
        double area;
    };
    // Both ends of a slot are half circles of radius 1; its straight sides are 4 feet long.
    CurveLoop slot;
    slot.append(GLine({-2, -1, 0}, {2, -1, 0}));
    slot.append(GArc({2, 0, 0}, 1, {1, 0, 0}, {0, 1, 0}, -kPi / 2, kPi / 2));
    slot.append(GLine({2, 1, 0}, {-2, 1, 0}));
    slot.append(GArc({-2, 0, 0}, 1, {1, 0, 0}, {0, 1, 0}, kPi / 2, 3 * kPi / 2));
    CurveLoop circle;
    circle.append(GArc({0, 0, 0}, 1, {1, 0, 0}, {0, 1, 0}));
    const CurveLoop rectangle = CurveLoop::polygon({{1, 0, 0}, {3, 0, 0}, {3, 5, 0}, {1, 5, 0}});
    // clang-format off
    const Case cases[] = {
        {"rectangle",              rectangle, 3,   true,  15},
        {"rectangle to nothing",   rectangle, 0,   false, 10},
        {"slot",                   slot,      8,   true,  kPi + 6 * 2},
        {"slot without its sides", slot,      2,   false, kPi + 4 * 2},
        {"circle",                 circle,    3,   true,  2.25 * kPi},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        ADocument document;
        Sketch& sketch = *createSketchForCurveLoops(document, {&c.loop, 1});
        EXPECT_EQ(sketch.measure(DrawnSize::Width).set(c.width) == 0, c.isPossible);
        std::vector<CurveLoop> loops;
        ASSERT_EQ(sketch.getCurveLoops(loops), 0);
        ASSERT_EQ(loops.size(), 1u);
        EXPECT_NEAR(vecLength(loops[0].getAreaVector()), c.area, 1e-9);
    }
}

// The hinge is at the end of the opening.
TEST(Sketch, EnlargesTheSwingOfAWiderDoor) {
    ADocument document;
    Sketch& sketch = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
    const CurveElem* swing = sketch.addCurve(GArc({-1.5, 0, 0}, 3, {1, 0, 0}, {0, 1, 0}, 0, kPi / 2));
    ASSERT_TRUE(swing);
    ASSERT_EQ(sketch.measure(DrawnSize::Width).set(4), 0);
    EXPECT_TRUE(vecAlmostEqual(swing->getCurve()->getEnd(0), {2, 0, 0}));
    EXPECT_TRUE(vecAlmostEqual(swing->getCurve()->getEnd(1), {-2, 4, 0}));
}
