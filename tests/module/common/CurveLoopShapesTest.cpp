/*
 * Checks how loops of curves are recognised as rectangles, circles or mixtures of lines and arcs,
 * and how their sizes, directions, perimeters and bounding boxes are found. Most tests walk
 * through a table of named cases that differ from a valid shape in one respect. Output variables
 * often start with values no valid result would have, which shows that a refused input leaves them
 * alone. The circle test needs an open file and a transaction, since it creates handles, and the
 * last test builds a small document to count the risers of stairs.
 */
#include "module/common/CurveLoopShapes.h"

#include "host/document/display/GGroup.h"
#include "host/elements/circulation/Stairs.h"
#include "host/geometry/solids/GPolyMesh.h"
#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"
#include "tests/module/common/Near.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using ::testing::ElementsAre;

// A half circle around the origin from the given angle on. With a negative radius, angles are measured clockwise.
std::unique_ptr<GArc> halfCircle(double fromAngle, double radius = 2) {
    // Turning the y axis around reverses the direction while the angles still increase.
    // halfCircle(0, -2) starts at (2, 0), passes (0, -2) and ends at (-2, 0).
    const XYZ y(0, radius < 0 ? -1 : 1, 0);
    return std::make_unique<GArc>(XYZ(), std::abs(radius), XYZ(1, 0, 0), y, fromAngle, fromAngle + kPi);
}

// Takes the curves by value, so that unique pointers can be moved into the loop. The fold over the
// comma operator appends them in the order of the arguments.
template <class... Curves>
CurveLoop loopOf(Curves... curves) {
    CurveLoop loop;
    (loop.append(std::move(curves)), ...);
    return loop;
}

// Runs counter-clockwise about +z. Several tests share it, so they copy it before they flip or
// open it. Its side of 10 is built into the expected perimeter of 40 and the upper corners of the
// boxes.
const CurveLoop kSquare = CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}});

TEST(CurveLoopShapes, FindsRectanglesAndTheirCorners) {
    CurveLoop spiral = CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {10, 5, 0}, {2, 5, 0}, {2, 1, 0}});
    // Removes the line from (2, 1) back to the start. What remains are four lines at right angles,
    // as in a rectangle, but they do not close.
    spiral.removeCurveFromLoop(4);
    CurveLoop open(kSquare);
    // Changes only the flag. The curves still meet, so this case shows that the flag alone rules a
    // loop out.
    open.setIsOpen(true);
    struct Case {
        const char* name;
        CurveLoop loop;
        // Each number is the index of a curve that ends in a corner. With sides in pieces, curve 0
        // ends at (4, 0) in the middle of a side, but curves 1, 2, 4 and 5 end at (10, 0), (10,
        // 8), (0, 8) and (0, 0). Empty means that the loop is no rectangle.
        std::vector<int> corners;
    };
    const Case cases[] = {
        {"rectangle", kSquare, {0, 1, 2, 3}},
        {"sides in pieces",
         CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {10, 0, 0}, {10, 8, 0}, {5, 8, 0}, {0, 8, 0}}),
         {1, 2, 4, 5}},
        {"turned", CurveLoop::polygon({{0, 0, 0}, {4, 3, 0}, {1, 7, 0}, {-3, 4, 0}}), {0, 1, 2, 3}},
        {"side there and back",
         CurveLoop::polygon({{0, 0, 0}, {6, 0, 0}, {4, 0, 0}, {10, 0, 0}, {10, 8, 0}, {0, 8, 0}}),
         {}},
        {"oblique", CurveLoop::polygon({{0, 0, 0}, {10, 0, 0}, {12, 8, 0}, {2, 8, 0}}), {}},
        {"six corners", CurveLoop::polygon({{0, 0, 0}, {9, 0, 0}, {9, 9, 0}, {5, 9, 0}, {5, 5, 0}, {0, 5, 0}}), {}},
        {"triangle", CurveLoop::polygon({{0, 0, 0}, {9, 0, 0}, {0, 9, 0}}), {}},
        {"flat", CurveLoop::polygon({{0, 0, 0}, {9, 0, 0}, {9, 0, 0}, {0, 0, 0}}), {}},
        {"circle", loopOf(halfCircle(0), halfCircle(kPi)), {}},
        {"spiral", spiral, {}},
        {"open", open, {}},
        {"empty", {}, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::array<int, 4> corners{};
        const bool isRectangle = isRectangularCurveLoop({&c.loop, 1}, corners);
        // The contents of corners are compared only after a success, so nothing is expected of
        // them otherwise.
        EXPECT_EQ(isRectangle ? std::vector(corners.begin(), corners.end()) : std::vector<int>(), c.corners);
    }
    std::array<int, 4> corners{};
    // Two loops are refused even if each of them is a rectangle.
    EXPECT_FALSE(isRectangularCurveLoop(std::array{kSquare, kSquare}, corners));
}

TEST(CurveLoopShapes, ReturnsSizesOfRectangles) {
    const CurveLoop turned = CurveLoop::polygon({{0, 0, 5}, {8, 6, 5}, {5, 10, 5}, {-3, 4, 5}});    // 10 x 5
    // The x axis of turnedPlane runs along the first side, (8, 6, 0) / 10, so the width is 10 and
    // the height 5. The sides do not follow the axes of the default plane, and no size can be
    // given there.
    const Plane turnedPlane({0.8, 0.6, 0}, {-0.6, 0.8, 0}, {0, 0, 1}, {0, 0, 5}), ground;
    struct Case {
        const char* name;
        const CurveLoop& loop;
        const Plane* plane;
        Err err;
        double width, height;
    };
    const CurveLoop triangle = CurveLoop::polygon({{0, 0, 0}, {9, 0, 0}, {0, 9, 0}}), empty;
    // clang-format off
    const Case cases[] = {
        {"own plane",       turned,   nullptr,      0, 10, 5},
        {"plane along it",  turned,   &turnedPlane, 0, 10, 5},
        {"plane across it", turned,   &ground,      1, -1, -1},
        {"triangle",        triangle, nullptr,      1, -1, -1},
        {"nothing",         empty,    nullptr,      1, -1, -1},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The failing cases expect -1, so they also check that the sizes are not overwritten.
        double width = -1, height = -1;
        EXPECT_EQ(getRectangularCurveLoopSize(c.loop, width, height, c.plane), c.err);
        EXPECT_NEAR(width, c.width, 1e-9);
        EXPECT_NEAR(height, c.height, 1e-9);
    }
}

TEST(CurveLoopShapes, RecognisesLinesWithArcs) {
    // Joins the ends of halfCircle(0), (-2, 0) and (2, 0), to a closed loop.
    const auto line = [] { return std::make_unique<GLine>(XYZ(-2, 0, 0), XYZ(2, 0, 0)); };
    const auto ellipse = std::make_unique<GEllipse>(XYZ(), 3, 2, XYZ(1, 0, 0), XYZ(0, 1, 0));
    // A curve parallel to an ellipse is not an ellipse itself, so the offset gives a curve that is
    // neither a line nor an arc.
    const auto polyline = ellipse->offset(0.5);
    struct Case {
        const char* name;
        CurveLoop loop;
        bool expected;
    };
    // Lines alone are not enough, at least one arc is needed. An ellipse counts as an arc here.
    const Case cases[] = {
        {"lines", kSquare, false},
        {"line and arc", loopOf(line(), halfCircle(0)), true},
        {"ellipse", loopOf(ellipse->copy()), true},
        {"arc and polyline", loopOf(halfCircle(0), polyline->copy()), false},
        {"nothing", {}, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(curveLoopsHaveOnlyLinesAndArcs(c.loop), c.expected);
    }
    // Curves can also be passed as plain pointers. One null among them makes the answer false,
    // even next to a valid ellipse.
    const GCurve* const withNull[] = {ellipse.get(), nullptr};
    EXPECT_FALSE(curveLoopsHaveOnlyLinesAndArcs(withNull));
}

TEST(CurveLoopShapes, RecognisesExtrusionsPerpendicularToTheirPlane) {
    // The direction may be opposite to the normal. In the next check, (0.6, 0, 0.8) has unit
    // length but leans by about 37 degrees.
    EXPECT_TRUE(isExtrusionPerpendicular(Plane(), {0, 0, -1}));
    EXPECT_FALSE(isExtrusionPerpendicular(Plane(), {0.6, 0, 0.8}));
}

TEST(CurveLoopShapes, DeterminesOrientationOfLoops) {
    CurveLoop clockwise(kSquare);
    clockwise.flip();
    // Copied from the clockwise loop, so that its expected result below can only come from being
    // open: such a loop is reported as counter-clockwise whatever its direction.
    CurveLoop open(clockwise);
    open.setIsOpen(true);
    // The y axis points down, so the circle runs clockwise about +z. A loop of one full circle is
    // still expected to be reported as counter-clockwise.
    const CurveLoop circle = loopOf(std::make_unique<GArc>(XYZ(), 1, XYZ(1, 0, 0), XYZ(0, -1, 0)));
    EXPECT_TRUE(isCurveLoopCCW(kSquare, {0, 0, 1}));
    EXPECT_FALSE(isCurveLoopCCW(kSquare, {0, 0, -1}));
    EXPECT_FALSE(isCurveLoopCCW(clockwise, {0, 0, 1}));
    EXPECT_TRUE(isCurveLoopCCW(open, {0, 0, 1}));
    EXPECT_TRUE(isCurveLoopCCW(circle, {0, 0, 1}));
}

using Circles = OpenFile;

TEST_F(Circles, AreFoundInOneOrSeveralArcs) {
    // Stays alive until the end of the test, as the handles for the positions are created in the
    // file while the cases run.
    const IFCTransaction transaction(*file);
    // The first plane is turned by 90 degrees and lies 7 above the loops, which does not matter
    // for finding the circle. The second one stands upright, so even a full circle must not be
    // found in it.
    const Plane plane({0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {1, 2, 7}), upright({0, 1, 0}, {});
    const auto line = std::make_unique<GLine>(XYZ(-2, 0, 0), XYZ(2, 0, 0));
    // clang-format off
    struct Case { const char* name; CurveLoop loop; bool isCircle; };
    // The arcs have to go around once. In the case there and back, the second arc starts at (-2,
    // 0) and returns over (0, 2), so it retraces the upper half. With two radii, the second arc
    // starts at (-3, 0), where the first one does not end.
    const Case cases[] = {
        {"whole",            loopOf(std::make_unique<GArc>(XYZ(), 2, XYZ(1, 0, 0), XYZ(0, 1, 0))), true},
        {"two halves",       loopOf(halfCircle(0), halfCircle(kPi)),                               true},
        {"clockwise",        loopOf(halfCircle(0, -2), halfCircle(kPi, -2)),                       true},
        {"there and back",   loopOf(halfCircle(0), halfCircle(kPi, -2)),                           false},
        {"half with a line", loopOf(halfCircle(0), line->copy()),                                  false},
        {"half",             loopOf(halfCircle(0)),                                                false},
        {"two radii",        loopOf(halfCircle(0), halfCircle(kPi, 3)),                            false},
        {"open",             CurveLoop(true),                                                       false},
        {"nothing",          {},                                                                    false},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        IFCAnyHandle position;
        IFCMeasureValue radius;
        EXPECT_EQ(getCircleFromCurveLoop(*file, 0.3048, plane, {&c.loop, 1}, &position, &radius), c.isCircle);
        EXPECT_EQ(position.hasValue(), c.isCircle);
        EXPECT_FALSE(getCircleFromCurveLoop(*file, 0.3048, upright, {&c.loop, 1}, nullptr, nullptr));
        // The radius and the position are filled in only for a circle.
        if (!c.isCircle) continue;
        // Lengths are multiplied by the scale, so the radius 2 becomes 0.6096. Seen from the
        // plane's origin (1, 2, 7), the centre is at (-1, -2, -7), which is -2 along its x axis
        // (0, 1, 0) and 1 along its y axis (-1, 0, 0).
        EXPECT_DOUBLE_EQ(radius.getValue().value, 2 * 0.3048);
        // The centre in the coordinates of the plane.
        EXPECT_THAT(getCoordinates(getLocation(position)),
                    ElementsAre(::testing::DoubleEq(-2 * 0.3048), ::testing::DoubleEq(0.3048)));
    }
}

TEST(CurveLoopMeasures, ReturnPerimetersOfHolesSeparately) {
    const CurveLoop hole = CurveLoop::polygon({{4, 4, 0}, {6, 4, 0}, {6, 6, 0}, {4, 6, 0}});
    CurveLoop open(hole);
    open.setIsOpen(true);
    double innerPerimeter = -1, outerPerimeter = -1;
    EXPECT_NE(getCurveLoopsPerimeters({}, innerPerimeter, outerPerimeter), 0);
    // One open loop makes the whole call fail, although the loops before it are valid. The next
    // check shows that no partial sum is left behind.
    EXPECT_NE(getCurveLoopsPerimeters(std::array{kSquare, hole, open}, innerPerimeter, outerPerimeter), 0);
    EXPECT_EQ(std::pair(innerPerimeter, outerPerimeter), std::pair(-1., -1.));
    EXPECT_EQ(getCurveLoopsPerimeters(std::array{kSquare, hole, hole}, innerPerimeter, outerPerimeter), 0);
    EXPECT_DOUBLE_EQ(outerPerimeter, 40);
    // The first loop is the outer one and the others are added up: two holes with four sides of 2
    // give 2 * 8 = 16.
    EXPECT_DOUBLE_EQ(innerPerimeter, 16);
}

TEST(CurveLoopMeasures, BoundingBoxesContainGraphicsAndSolids) {
    Geometry solid;
    ASSERT_EQ(solid.extrudeCurveLoops({&kSquare, 1}, {0, 0, 1}, 3), 0);
    GRep empty, graphics;
    graphics.attachSubNode(std::make_unique<GLine>(XYZ(-5, 1, 1), XYZ(0, 1, 1)));
    // Reaches far beyond the solid. As the expected corner next to a solid stays (0, 0, 0), a
    // curve passed on its own does not widen the box, while the line inside graphics moves it to x
    // = -5.
    const GLine line(XYZ(-99, 0, 0), XYZ());
    const GPolyMesh mesh(solid.getFacets());
    // Lies inside the solid and is no corner of an expected box, so a failing case that changed
    // the box would be noticed.
    const XYZ untouched(7, 7, 7);
    // clang-format off
    struct Case { const char* name; std::vector<const GNode*> nodes; Err err; XYZ min; };
    const Case cases[] = {
        {"none",                {},                         1, untouched},
        {"empty graphics",      {&empty},                   1, untouched},
        {"a curve",             {&line},                    1, untouched},
        {"with a solid",        {&empty, &line, &solid},    0, {0, 0, 0}},
        {"a mesh",              {&mesh},                    0, {0, 0, 0}},
        {"graphics and solid",  {&graphics, &solid},        0, {-5, 0, 0}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        BBox box{untouched, untouched};
        EXPECT_EQ(getGNodesBoundingBox(c.nodes, box), c.err);
        EXPECT_THAT(box.min, Near(c.min));
        // The solid and its mesh reach up to (10, 10, 3), and the graphics stay below that, so the
        // successful cases share this corner.
        EXPECT_THAT(box.max, Near(c.err ? untouched : XYZ(10, 10, 3)));
    }
}

TEST(LegacyStairs, CountTheRisersThatWereDrawn) {
    ADocument document;
    const SketchPlane& plane = document.add(std::make_unique<SketchPlane>(Plane()));
    Sketch& sketch = document.add(std::make_unique<Sketch>(plane.getId()));
    for (const auto kind : {StairsCurveData::Riser, StairsCurveData::Boundary, StairsCurveData::Riser}) {
        // The number of curves so far serves as the position, which puts the three lines at x = 0,
        // 1 and 2.
        const double x = sketch.getCurveIds().size();
        sketch.addCurve(GLine(XYZ(x, 0, 0), XYZ(x, 3, 0)))->setUserData(std::make_unique<StairsCurveData>(1, kind));
    }
    // Has no StairsCurveData and must not be counted, just like the boundary. That leaves two
    // risers.
    sketch.addCurve(GLine(XYZ(0, 0, 0), XYZ(9, 0, 0)));
    const auto& type = document.add(std::make_unique<StairsAttributes>("Concrete", StairsAttributes::Values()));
    // The document owns the new stairs, so the returned reference stays valid after the lambda
    // ends.
    const auto build = [&](ElementId sketchId) -> const Stairs_Legacy& {
        return document.add(std::make_unique<Stairs_Legacy>(type, Stairs_Legacy::Values{.sketchId = sketchId},
                                                            std::make_unique<GRep>()));
    };
    EXPECT_EQ(countLegacyStairsRiserCurves(build(sketch.getId())), 2);
    // Stairs without a sketch have no drawn risers, and the answer is 0 instead of a failure.
    EXPECT_EQ(countLegacyStairsRiserCurves(build({})), 0);
}

}    // namespace
