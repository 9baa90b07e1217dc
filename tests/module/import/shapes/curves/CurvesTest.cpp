/*
 * Reads trimmed curves, polylines, composite curves and offset curves with processIFCCurve and
 * checks the CurveLoop that each one fills. Most tests add all their cases first, call open() once
 * and then read curve by curve in the same session, so warnings of earlier cases remain. Expected
 * points are in metres while loops hold feet, and corners() converts back. Two tests push a
 * transformation before reading, to see that stretched and mirrored placements keep the meaning of
 * trimming and offset. The last test covers curves that contain themselves or can't be built.
 */
#include "module/import/shapes/curves/Curves.h"

#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "tests/module/import/shapes/StepGeometry.h"

namespace {

using ::testing::Each;
using ::testing::ElementsAreArray;
using ::testing::SizeIs;

class Curves : public StepGeometry {
protected:
    // Returns the start of each curve and the end of an open loop, in metres.
    static std::vector<XYZ> corners(const CurveLoop& loop) {
        // In a closed loop each curve ends where the next one starts, so the starts are enough: a
        // rectangle gives 4 points. An open loop of 3 curves also gives 4, because its last end is
        // added. Tests pass only loops that were read without an error.
        std::vector<XYZ> points;
        for (const GCurve& curve : loop) points.push_back(curve.getEnd(0) / kFeetPerMetre);
        if (loop.isOpen()) points.push_back(loop.last()->getEnd(1) / kFeetPerMetre);
        return points;
    }
    // With ".F." the segment runs from the end of its curve to the start.
    int segment(int curve, const char* sameSense = ".T.") {
        return add("IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,%s,#%d)", sameSense, curve);
    }
    int composite(const std::vector<int>& segments) {
        std::string list;
        for (const int s : segments) list += (list.empty() ? "#" : ",#") + std::to_string(s);
        return add("IFCCOMPOSITECURVE((%s),.F.)", AString(list.c_str()));
    }
    // The angles are in degrees, counted from the x axis of the circle's placement, and the arc
    // runs counterclockwise.
    int arc(int circle, double fromDegrees, double toDegrees) {
        return add("IFCTRIMMEDCURVE(#%d,(IFCPARAMETERVALUE(%f)),(IFCPARAMETERVALUE(%f)),.T.,.PARAMETER.)", circle,
                   fromDegrees, toDegrees);
    }
};

// The sizes are compared first, because std::equal reads as many expected points as there are
// actual ones and would otherwise run past the end.
MATCHER_P(AllNear, expected, "") {
    return arg.size() == expected.size() &&
           std::equal(arg.begin(), arg.end(), expected.begin(),
                      [](const XYZ& a, const XYZ& b) { return vecAlmostEqual(a, b, 1e-8); });
}

TEST_F(Curves, AreTrimmedByParametersAndPoints) {
    // The circle's centre is (1, 2) and its radius 3, so `east` lies at 0 degrees and `north` at
    // 90. `nearEast` is 4 mm beside the circle and still counts as on it, but `offCircle` is more
    // than 10 m from the centre.
    const int east = point({4, 2, 0}), north = point({1, 5, 0}), offCircle = point({9, 9, 0}),
              onLineAt3 = point({1, 3, 0}), onLineAt5 = point({1, 5, 0}), nearEast = point({4.004, 2, 0});
    const int circle = add("IFCCIRCLE(#%d,3.)", placement({1, 2, 0}));
    const int ellipse = add("IFCELLIPSE(#%d,4.,2.)", placement({1, 2, 0}));
    // The line's parameter counts in steps of two metres.
    const int line = add("IFCLINE(#%d,#%d)", point({1, 0, 0}), add("IFCVECTOR(#%d,2.)", direction({0, 3, 0})));

    // These build the lists of trimming values. With `both`, an end is given as a point and as a
    // parameter, and the cases let the two disagree to show which one is used.
    const auto p = [](double value) { return AString::format("IFCPARAMETERVALUE(%.17g)", value); };
    const auto at = [](int point) { return AString::format("#%d", point); };
    const auto both = [](const AString& a, const AString& b) { return AString::format("%s,%s", a, b); };
    const auto onCircle = [](double degrees) {
        return XYZ(1 + 3 * std::cos(degrees * kPi / 180), 2 + 3 * std::sin(degrees * kPi / 180), 0);
    };
    // The middle of the quarter ellipse is at the parameter of 45 degrees, 4 * cos45 and 2 * cos45
    // from the centre, and not halfway along its length.
    const double cos45 = std::sqrt(0.5);
    // clang-format off
    struct Case { const char* name; int basisCurve; AString from, to; const char *senseAgreement, *masterRepresentation; Err err; XYZ start, middle, end; };
    // From 270 to 90 the arc passes 0, and ".F." takes the other way round, so 0 to 90 then has
    // its middle at 225. The master representation decides between a point and a parameter, and
    // the other one serves if it is missing. One point beside the circle makes both ends use their
    // parameters, so that arc starts at 45 although `east` is at 0. On a circle 360 or 1e18
    // degrees give one full turn, while a line of 1e18 steps is refused. The line's direction has
    // length 3, which doesn't count: parameter 1 is at y = 2.
    const Case cases[] = {
        {"parameters",              circle, p(0), p(90),    ".T.", "PARAMETER", 0, onCircle(0), onCircle(45), onCircle(90)},
        {"against the circle",      circle, p(0), p(90),    ".F.", "PARAMETER", 0, onCircle(0), onCircle(225), onCircle(90)},
        {"past the start",          circle, p(270), p(90),  ".T.", "PARAMETER", 0, onCircle(270), onCircle(0), onCircle(90)},
        {"negative",                circle, p(-90), p(0),   ".T.", "PARAMETER", 0, onCircle(270), onCircle(315), onCircle(0)},
        {"points",                  circle, at(east), at(north), ".T.", "CARTESIAN", 0, onCircle(0), onCircle(45), onCircle(90)},
        {"points against it",       circle, at(east), at(north), ".F.", "CARTESIAN", 0, onCircle(0), onCircle(225), onCircle(90)},
        {"points first",            circle, both(at(east), p(45)), both(at(north), p(135)), ".T.", "CARTESIAN", 0, onCircle(0), onCircle(45), onCircle(90)},
        {"parameters first",        circle, both(at(east), p(45)), both(at(north), p(135)), ".T.", "PARAMETER", 0, onCircle(45), onCircle(90), onCircle(135)},
        {"a point beside it",       circle, both(at(east), p(45)), both(at(offCircle), p(135)),  ".T.", "CARTESIAN", 0, onCircle(45), onCircle(90), onCircle(135)},
        {"nothing but such points", circle, at(east), at(offCircle), ".T.", "CARTESIAN", 1, {}, {}, {}},
        {"points a little off",     circle, at(nearEast), at(north), ".T.", "CARTESIAN", 0, onCircle(0), onCircle(45), onCircle(90)},
        {"points, no parameters",   circle, at(east), at(north), ".T.", "PARAMETER", 0, onCircle(0), onCircle(45), onCircle(90)},
        {"a full turn",             circle, p(0), p(360),   ".T.", "PARAMETER", 0, onCircle(0), onCircle(180), onCircle(0)},
        {"a full turn to a point",  circle, both(at(east), p(0)), both(at(east), p(360)), ".T.", "CARTESIAN", 0, onCircle(0), onCircle(180), onCircle(0)},
        {"no turn",                 circle, p(30), p(30),   ".T.", "PARAMETER", kDegenerateCurve, {}, {}, {}},
        {"more than one turn",      circle, p(0), p(1e18),  ".T.", "PARAMETER", 0, onCircle(0), onCircle(180), onCircle(0)},
        {"ellipse",                 ellipse, p(0), p(90),   ".T.", "PARAMETER", 0, {5, 2, 0}, {1 + 4 * cos45, 2 + 2 * cos45, 0}, {1, 4, 0}},
        {"line",                    line, p(1), p(3),       ".T.", "PARAMETER", 0, {1, 2, 0}, {1, 4, 0}, {1, 6, 0}},
        {"line backwards",          line, p(3), p(1),       ".F.", "PARAMETER", 0, {1, 6, 0}, {1, 4, 0}, {1, 2, 0}},
        {"line between points",     line, at(onLineAt3), at(onLineAt5), ".T.", "CARTESIAN", 0, {1, 3, 0}, {1, 4, 0}, {1, 5, 0}},
        {"line that is too long",   line, p(0), p(1e18),    ".T.", "PARAMETER", kDegenerateCurve, {}, {}, {}},
    };
    // clang-format on
    std::vector<int> curves;
    // Curves and cases share their index, so nothing may be skipped here.
    for (const Case& c : cases)
        curves.push_back(add("IFCTRIMMEDCURVE(#%d,(%s),(%s),%s,.%s.)", c.basisCurve, c.from, c.to, c.senseAgreement,
                             c.masterRepresentation));
    open();
    for (std::size_t i = 0; i < curves.size(); ++i) {
        const Case& c = cases[i];
        SCOPED_TRACE(c.name);
        CurveLoop loop(true);
        ASSERT_EQ(processIFCCurve(entity(curves[i]), loop, session()), c.err);
        if (c.err) continue;
        ASSERT_EQ(loop.numCurves(), 1);
        // Two arcs join the same ends, and only the middle tells them apart.
        const std::vector<XYZ> points{loop[0].getEnd(0), loop[0].evaluate(0.5, true).point, loop[0].getEnd(1)};
        EXPECT_THAT(points, AllNear(std::vector<XYZ>{c.start * kFeetPerMetre, c.middle * kFeetPerMetre,
                                                     c.end * kFeetPerMetre}));
    }
}

// Windows of different widths may share one shape, which is stretched.
TEST_F(Curves, KeepTheirTrimmingParametersWhenStretched) {
    // The placement's x axis points to (1, 1), so the arc runs from 45 to 135 degrees.
    const int quarterCircle = arc(add("IFCCIRCLE(#%d,1.)", placement({0, 0, 0}, {1, 1, 0})), 0, 90);
    open();
    IFCImportTrfScope scope(importer.getImportInfo());
    // The first vector doubles x, which turns the circle into an ellipse with half axes of 2 and
    // 1.
    scope.pushTrf({{2, 0, 0}, {0, 1, 0}, {0, 0, 1}, {}});
    CurveLoop loop(true);
    ASSERT_EQ(processIFCCurve(entity(quarterCircle), loop, session()), 0);
    const double cos45 = std::sqrt(0.5);
    // The ends are the stretched ends of the original arc: (cos45, cos45) becomes (2 * cos45,
    // cos45). The middle at 90 degrees has x = 0 and stays where it was.
    EXPECT_THAT(corners(loop), AllNear(std::vector<XYZ>{{2 * cos45, cos45, 0}, {-2 * cos45, cos45, 0}}));
    EXPECT_THAT(loop[0].evaluate(0.5, true).point, Near(XYZ(0, kFeetPerMetre, 0)));
}

TEST_F(Curves, AreReadFromPolylines) {
    // clang-format off
    struct Case { const char* name; std::vector<XYZ> points; bool isOutline; Err err; std::size_t warnings; std::vector<XYZ> corners; };
    // Points on a straight side vanish, as do repeated points and spikes, such as the way to x = 3
    // and back. An end that misses the start by 0.01 mm closes the outline silently, whereas a
    // missing side is added with a warning. Outlines need not be flat. Those that cross themselves
    // or have no length are refused with a warning, and coordinates of 1e300 give an error without
    // one.
    const Case cases[] = {
        {"open",              {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {2, 1, 0}},                      false, 0, 0, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}}},
        {"outline",           {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 0, 0}},                      true,  0, 0, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}}},
        {"a side is missing", {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}},                                 true,  0, 1, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}}},
        {"nearly closed",     {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {1e-5, 0, 0}},                   true,  0, 0, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}}},
        {"repeated points",   {{0, 0, 0}, {0, 0, 0}, {2, 0, 0}, {2, 1e-6, 0}, {2, 1, 0}},        false, 0, 0, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}}},
        {"with a spike",      {{0, 0, 0}, {2, 0, 0}, {3, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 0, 0}}, true, 0, 0, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}}},
        {"drawn too far",     {{0, 0, 0}, {2, 0, 0}, {2, 1.01, 0}, {2, 1, 0}, {0, 1, 0}, {-0.01, 1, 0}, {0, 1, 0}, {0, 0, 0}}, true, 0, 0, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}}},
        {"round a hill",      {{0, 0, 0}, {2, 0, 1}, {2, 2, 0}, {0, 2, 1}, {0, 0, 0}},           true,  0, 0, {{0, 0, 0}, {2, 0, 1}, {2, 2, 0}, {0, 2, 1}}},
        {"bow tie",           {{0, 0, 0}, {1, 1, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 0}},           true,  kSelfIntersecting, 1, {}},
        {"uneven bow tie",    {{0, 0, 0}, {3, 3, 0}, {3, 0, 0}, {0, 1, 0}, {0, 0, 0}},           true,  kSelfIntersecting, 0, {}},    // added to the warning for the first bow tie
        {"there and back",    {{0, 0, 0}, {1, 0, 0}, {0, 0, 0}},                                 true,  kDegenerateCurve, 1, {}},
        {"one point twice",   {{1, 1, 0}, {1, 1, 0}},                                            false, kDegenerateCurve, 1, {}},
        {"too far away",      {{0, 0, 0}, {1e300, 0, 0}, {0, 1, 0}},                             true,  1, 0, {}},
    };
    // clang-format on
    std::vector<int> polylines;
    for (const Case& c : cases) polylines.push_back(polyline(c.points));
    open();
    for (std::size_t i = 0; i < polylines.size(); ++i) {
        const Case& c = cases[i];
        SCOPED_TRACE(c.name);
        // Warnings of earlier cases are still there, so only the increase is compared. This makes
        // the order of the cases matter: the uneven bow tie adds no warning only because another
        // bow tie comes before it.
        const std::size_t before = importer.getGenericUserWarnings().size();
        // The flag asks for an open loop. An outline is read into a closed one, and that is why a
        // missing side gets added.
        CurveLoop loop(!c.isOutline);
        ASSERT_EQ(processIFCCurve(entity(polylines[i]), loop, session()), c.err);
        EXPECT_THAT(importer.getGenericUserWarnings(), SizeIs(before + c.warnings));
        if (c.err) continue;
        EXPECT_EQ(loop.isOpen(), !c.isOutline);
        EXPECT_THAT(corners(loop), AllNear(c.corners));
    }
}

// Files round coordinates to a few digits. A nearly rectangular footprint becomes exactly rectangular, even at its
// short ends.
TEST_F(Curves, OfNearlyRectangularOutlinesGetRightAngles) {
    // The long sides are tilted by 0.000004 / 40 = 1e-7 and 0.000003 / 40 = 7.5e-8. Both are far
    // more than the 1e-12 allowed below, so the test fails unless the sides are straightened.
    const int wall = polyline({{0, 0, 0}, {40, 0.000004, 0}, {40, 0.3, 0}, {0, 0.300003, 0}, {0, 0, 0}});
    open();
    CurveLoop loop;
    ASSERT_EQ(processIFCCurve(entity(wall), loop, session()), 0);
    ASSERT_EQ(loop.numCurves(), 4);
    for (int i = 0; i < 4; ++i) {
        const XYZ direction = static_cast<const GLine&>(loop[i]).getDirection();
        // Sides 0 and 2 run along x, the others along y. Opposite sides run in opposite
        // directions, hence the absolute values.
        EXPECT_NEAR(std::abs(i % 2 == 0 ? direction.x : direction.y), 1, 1e-15) << i;
        EXPECT_LT(std::abs(i % 2 == 0 ? direction.y : direction.x), 1e-12) << i;
    }
}

TEST_F(Curves, AreComposedOfSegments) {
    // Centre (2, 1) and radius 1: the semicircle from -90 to 90 degrees leads from the end of the
    // bottom at (2, 0) to (2, 2).
    const int circle = add("IFCCIRCLE(#%d,1.)", placement({2, 1, 0}));
    // `top` runs from left to right, against the direction of the outline, so its segment needs
    // ".F." to be right.
    const int bottom = polyline({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}), top = polyline({{0, 2, 0}, {2, 2, 0}}),
              side = polyline({{0, 2, 0}, {0, 0, 0}}), shortSide = polyline({{0, 2, 0}, {0, 0.04, 0}});
    // Starts 4 mm above the origin and ends 4 mm beyond the start of the semicircle.
    const int almostBottom = polyline({{0, 0.004, 0}, {2.004, 0, 0}});
    // Both points are equal, so this polyline has no length.
    const int semicircle = arc(circle, -90, 90), point = polyline({{5, 5, 0}, {5, 5, 0}});
    // clang-format off
    struct Case { const char* name; int curve; Err err; bool isOpen; std::vector<XYZ> corners; };
    // A segment whose sense is wrong is turned round if that makes it fit. Gaps of a few
    // millimetres between segments are closed, and the corner moves to the start of the arc at (2,
    // 0). At the end of the outline even the 4 cm left by `shortSide` are closed, but 2 m leave
    // the loop open, and 2 m between two segments are an error. A part without length is skipped
    // unless it is the only one. Four quarters of a circle become a single curve, so one corner
    // remains.
    const Case cases[] = {
        {"outline",         composite({segment(bottom), segment(semicircle), segment(top, ".F."), segment(side)}), 0, false, {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}},
        {"wrong senses",    composite({segment(bottom), segment(semicircle), segment(top), segment(side)}),        0, false, {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}},
        {"rounded",         composite({segment(almostBottom), segment(semicircle), segment(top), segment(side)}),  0, false, {{0, 0.004, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}},
        {"nearly closed",   composite({segment(bottom), segment(semicircle), segment(top), segment(shortSide)}),   0, false, {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}},
        {"without a side",  composite({segment(bottom), segment(semicircle), segment(top)}),                       0, true,  {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}},
        {"zero-length part",  composite({segment(bottom), segment(point), segment(semicircle)}),                   0, true,  {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}}},
        {"quarters",        composite({segment(arc(circle, 0, 90)), segment(arc(circle, 90, 180)), segment(arc(circle, 180, 270)),
                                       segment(arc(circle, 270, 360))}),                                           0, false, {{3, 1, 0}}},
        {"with a gap",      composite({segment(bottom), segment(top)}),                                            1, true,  {}},
        {"zero length",     composite({segment(point)}),                                                           kDegenerateCurve, true, {}},
    };
    // clang-format on
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // All cases start from the same kind of loop, and the segments decide whether it comes
        // back open or closed.
        CurveLoop loop;
        ASSERT_EQ(processIFCCurve(entity(c.curve), loop, session()), c.err);
        if (c.err) continue;
        EXPECT_EQ(loop.isOpen(), c.isOpen);
        EXPECT_THAT(corners(loop), AllNear(c.corners));
    }
}

// Curves are offset to the left, seen from above or, in 3D, from the side to which the reference direction points. A
// mirrored placement also mirrors the offset.
TEST_F(Curves, AreOffset) {
    // The square runs counterclockwise, so its left side is the inside.
    const int square = polyline({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}, {0, 0, 0}});
    const int inside = add("IFCOFFSETCURVE2D(#%d,1.,.F.)", square);
    // The reference direction points down, which swaps left and right and moves this offset
    // outwards.
    const int outside = add("IFCOFFSETCURVE3D(#%d,1.,.F.,#%d)", square, direction({0, 0, -1}));
    open();
    for (const double mirror : {1., -1.}) {
        IFCImportTrfScope scope(importer.getImportInfo());
        // With -1 the x axis is flipped, and the square then runs clockwise. An offset to the left
        // of the mirrored curve would lead outwards, so the side has to be mirrored as well.
        scope.pushTrf({{mirror, 0, 0}, {0, 1, 0}, {0, 0, 1}, {}});
        CurveLoop insideLoop, outsideLoop;
        ASSERT_EQ(processIFCCurve(entity(inside), insideLoop, session()), 0);
        ASSERT_EQ(processIFCCurve(entity(outside), outsideLoop, session()), 0);
        // An offset of 1 shrinks the square from 0..10 to 1..9, and outwards it grows to -1..11.
        // The order of the corners stays that of the original square.
        EXPECT_THAT(corners(insideLoop),
                    AllNear(std::vector<XYZ>{{mirror, 1, 0}, {mirror * 9, 1, 0}, {mirror * 9, 9, 0}, {mirror, 9, 0}}));
        EXPECT_THAT(
            corners(outsideLoop),
            AllNear(std::vector<XYZ>{{-mirror, -1, 0}, {mirror * 11, -1, 0}, {mirror * 11, 11, 0}, {-mirror, 11, 0}}));
    }
}

TEST_F(Curves, AreRefusedIfEndlessOrInvalid) {
    // The next three curves refer to themselves. The first has the number `last + 2`, because its segment precedes it.
    const int loopInItself = last + 2;
    add("IFCCOMPOSITECURVESEGMENT(.CONTINUOUS.,.T.,#%d)", loopInItself);
    add("IFCCOMPOSITECURVE((#%d),.F.)", loopInItself - 1);
    // The argument is computed before add() counts up, so `last + 1` is the number of the new
    // curve itself. The same holds for the arc below.
    const int offsetOfItself = add("IFCOFFSETCURVE2D(#%d,1.,.F.)", last + 1);
    const int trimmedFromItself = arc(last + 1, 0, 90);
    int doubled = polyline({{5, 5, 0}, {5, 5, 0}});
    // Each level uses the previous one twice, so 60 levels lead to the polyline along 2^60 paths,
    // although the file has only three entities per level. A reader that followed every path would
    // not finish.
    for (int level = 0; level < 60; ++level) doubled = composite({segment(doubled), segment(doubled)});
    const int zeroRadius = add("IFCCIRCLE(#%d,0.)", placement({}));
    // A negative offset leads to the right, which is outwards on a counterclockwise circle, so the
    // radius would grow from 1 to about 1e18 m.
    const int farAway = add("IFCOFFSETCURVE2D(#%d,-1E18,.F.)", add("IFCCIRCLE(#%d,1.)", placement({})));
    open();
    // Any error will do here. What matters is that each call returns.
    for (const int number : {loopInItself, offsetOfItself, trimmedFromItself, doubled, zeroRadius, farAway}) {
        CurveLoop loop;
        EXPECT_NE(processIFCCurve(entity(number), loop, session()), 0) << number;
    }
    CurveLoop loop;
    // An empty handle is reported as an error too.
    EXPECT_NE(processIFCCurve({}, loop, session()), 0);
}

}    // namespace
