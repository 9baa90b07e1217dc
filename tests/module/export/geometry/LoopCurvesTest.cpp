#include "module/export/geometry/LoopCurves.h"

#include "host/geometry/curves/GSplines.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/export/geometry/CurveText.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
template <class... Curves>
CurveLoop loopOf(const Curves&... curves) {
    CurveLoop loop;
    (loop.append(curves), ...);
    loop.updateCurveLoopOpenStatus();
    return loop;
}

GArc arc(double startAngle, double endAngle, bool clockwise = false) {
    return GArc({}, 2, kX, clockwise ? -kY : kY, startAngle, endAngle);
}

class LoopCurves : public OpenExport {
protected:
    LoopCurves() { session.setLinearScale(1); }

    IFCTransaction transaction{file};
};

TEST_F(LoopCurves, KeepTheirArcs) {
    const CurveLoop triangle = CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {0, 3, 0}});
    const Plane slope(kX, {0, 0.8, 0.6}, {0, -0.6, 0.8}, {}), front{kX, kUp, -kY, {}};
    CurveLoop circle;
    circle.append(GArc({}, 2, kX, kY));
    struct Case {
        const char* name;
        CurveLoop loop;
        Plane plane;
        std::string expected;
    };
    const Case cases[] = {
        {"lines", triangle, kGround, "line 0,0 4,0 0,3 0,0 closed"},
        {"an open chain", loopOf(GLine({}, kX), GLine(kX, {1, 1, 0})), kGround, "line 0,0 1,0 1,1"},
        {"lines on a slope", triangle, slope, "line 0,0 4,0 0,3.75 0,0 closed"},
        {"half circles", loopOf(arc(0, kPi), arc(kPi, 2 * kPi)), kGround, "arc 0..180, arc 180..0"},
        {"clockwise ones", loopOf(arc(0, kPi, true), arc(kPi, 2 * kPi, true)), kGround,
         "arc 180..0 reversed, arc 0..180 reversed"},
        {"an arc and a line", loopOf(arc(-kPi / 2, 0), GLine({2, 0, 0}, {0, -2, 0})), kGround,
         "arc 270..0, line 2,0 0,-2"},
        {"an open one", loopOf(arc(0, kPi), GLine({-2, 0, 0}, {-5, 0, 0})), kGround,
         "arc 0..180, line -2,0 -5,0, open"},
        {"a circle", circle, kGround, "arc 0..180, arc 180..0"},
        {"a bound circle", loopOf(arc(0, 2 * kPi)), kGround, "arc 0..180, arc 180..0"},
        {"arcs on a slope", loopOf(arc(0, kPi), arc(kPi, 2 * kPi)), slope, "ellipse 270..90, ellipse 90..270"},
        {"a polyline", loopOf(GPolyLine({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}}), arc(0, 1)), kGround, "line"},
        {"nothing", {}, kGround, "nothing"},
        {"arcs seen edge-on", loopOf(arc(0, kPi), arc(kPi, 2 * kPi)), front, "nothing"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const IFCAnyHandle curve = createCurveFromCurveLoop(session, c.loop, c.plane, kUp);
        if (c.expected == "line") EXPECT_TRUE(curve.isTypeOf("IfcPolyline"));
        else EXPECT_EQ(describe(curve), c.expected);
    }
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

TEST_F(LoopCurves, AreEmptyIfProjectedToAPoint) {
    CurveLoop upright;
    upright.append(GLine({5, 5, 0}, {5, 5, 3}));
    EXPECT_FALSE(createCurveFromCurveLoop(session, upright, kGround, kUp).hasValue());
}

// In IFC2x2 files, ellipses and the arcs of oblique extrusions are written as polylines.
TEST_F(LoopCurves, MayBePolylinesInIFC2x2) {
    ExportSession ifc2x2Session(InterfaceFileType{8}, &document);
    ifc2x2Session.getFileOwner() = file;
    const IFCTransaction ifc2x2Transaction(ifc2x2Session.getFileOwner());
    const CurveLoop circle = loopOf(arc(0, kPi), arc(kPi, 2 * kPi));
    EXPECT_EQ(describe(createCurveFromCurveLoop(ifc2x2Session, circle, kGround, kUp)), "arc 0..180, arc 180..0");

    const IFCAnyHandle oblique = createCurveFromCurveLoop(ifc2x2Session, circle, kGround, {0.6, 0, 0.8});
    ASSERT_TRUE(oblique.isTypeOf("IfcPolyline"));
    std::vector<IFCAnyHandle> points;
    oblique.get("Points", points);
    EXPECT_GT(points.size(), 16u);
    EXPECT_EQ(points.front(), points.back());
    for (const IFCAnyHandle& point : points)
        EXPECT_NEAR(std::hypot(getCoordinates(point)[0], getCoordinates(point)[1]), 2, 1e-9);

    const auto writeHalfEllipse = [&](const XYZ& y) {
        const CurveLoop closed = loopOf(GEllipse({}, 3, 2, kX, y, 0, kPi), GLine({-3, 0, 0}, {3, 0, 0}));
        return describe(createCurveFromCurveLoop(ifc2x2Session, closed, kGround, kUp));
    };
    EXPECT_THAT(writeHalfEllipse(kY), ::testing::MatchesRegex("line 3,0 .* -3,0, line -3,0 3,0"));
    EXPECT_THAT(writeHalfEllipse(-kY), ::testing::MatchesRegex("line -3,0 .* 3,0 reversed, line -3,0 3,0"));
}

}    // namespace
