#include <gmock/gmock.h>

#include "host/geometry/curves/GSplines.h"
#include "tests/SimpleGeometry.h"

namespace {

void expectNear(const XYZ& actual, const XYZ& expected, double tolerance = 1e-9) {
    EXPECT_TRUE(vecAlmostEqual(actual, expected, tolerance))
        << actual.x << ' ' << actual.y << ' ' << actual.z << " instead of " << expected.x << ' ' << expected.y << ' '
        << expected.z;
}

std::vector<std::unique_ptr<GCurve>> makeCurvesOfAllTypes() {
    std::vector<std::unique_ptr<GCurve>> curves;
    curves.push_back(std::make_unique<GLine>(XYZ(1, 2, 3), XYZ(4, 6, 3)));
    curves.push_back(std::make_unique<GArc>(XYZ(1, 2, 3), 2, kX, kY, 0.5, 2.5));
    curves.push_back(std::make_unique<GEllipse>(XYZ(1, 2, 3), 3, 1, kX, kZ, 0.25, 4));
    curves.push_back(std::make_unique<GEllipse>(XYZ(1, 2, 3), 3, 1, kX, kZ, 4, 0.25));
    curves.push_back(std::make_unique<GPolyLine>(std::vector<XYZ>{{0, 0, 0}, {1, 0, 0}, {1, 2, 0}, {1, 2, 3}}));
    std::vector<std::unique_ptr<GCurve>> parts;
    parts.push_back(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(2, 0, 0)));
    parts.push_back(std::make_unique<GArc>(XYZ(2, 1, 0), 1, -kY, kX, 0, kPi / 2));
    curves.push_back(std::make_unique<GPolyCurve>(std::move(parts)));
    curves.push_back(std::make_unique<GNurbSpline>(2, std::vector<XYZ>{{0, 0, 0}, {1, 3, 0}, {4, 1, 1}, {6, 2, 0}},
                                                   std::vector<double>{0, 0, 0, 0.5, 1, 1, 1}));
    curves.push_back(std::make_unique<GHermiteSpline>(std::vector<XYZ>{{0, 0, 0}, {2, 1, 0}, {3, 4, 1}},
                                                      std::vector<XYZ>{{1, 0, 0}, {1, 1, 0}, {0, 2, 1}}));
    return curves;
}

}    // namespace

TEST(Curve, CanBeFlippedMovedTransformedAndTessellated) {
    const Trf rotation(kY, kZ, kX, {5, -2, 1});
    for (const auto& curve : makeCurvesOfAllTypes()) {
        SCOPED_TRACE(static_cast<int>(curve->curveType()));
        const XYZ start = curve->getEnd(0), end = curve->getEnd(1), middle = curve->evaluate(0.3, true).point;
        const XYZ tangent = curve->evaluate(0.3, true).tangent;

        auto flipped = curve->copy();
        flipped->flip();
        expectNear(flipped->getEnd(0), end);
        expectNear(flipped->getEnd(1), start);
        expectNear(flipped->evaluate(0.7, true).point, middle);
        expectNear(flipped->evaluate(0.7, true).tangent, -tangent, 1e-6);
        EXPECT_NEAR(flipped->approxLength(), curve->approxLength(), 1e-9);

        auto moved = curve->copy();
        moved->move({1, 1, 1});
        expectNear(moved->evaluate(0.3, true).point, middle + XYZ(1, 1, 1));

        const auto transformed = curve->transformed(rotation);
        ASSERT_TRUE(transformed);
        expectNear(transformed->evaluate(0.3, true).point, rotation.point(middle));

        double parameter = 0, distance = 1;
        ASSERT_EQ(curve->closestPoint(middle, parameter, &distance), 0);
        EXPECT_NEAR(distance, 0, 1e-6);

        // The points are in order, and their polyline is nearly as long as the curve.
        double polylineLength = 0;
        const std::vector<XYZ> points = curve->evaluateTessPnts();
        for (std::size_t i = 1; i < points.size(); ++i) polylineLength += vecDist(points[i - 1], points[i]);
        EXPECT_NEAR(polylineLength, curve->approxLength(), 0.003 * curve->approxLength());
        expectNear(points.front(), start);
        expectNear(points.back(), end);
    }
}

TEST(Curve, PositiveOffsetGoesToTheRight) {
    struct Case {
        const char* name;
        std::unique_ptr<GCurve> curve;
        double distance;
        XYZ normal, parallelStart;
    };
    Case cases[] = {
        {"a line, seen from above", std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(10, 0, 0)), 2, kZ, {0, -2, 0}},
        {"a line, seen from below", std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(10, 0, 0)), 2, -kZ, {0, 2, 0}},
        {"to the left", std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(10, 0, 0)), -2, kZ, {0, 2, 0}},
        {"an arc to the left", std::make_unique<GArc>(XYZ(), 5, kX, kY, 0, 1), 1, kZ, {6, 0, 0}},
        {"an arc to the right", std::make_unique<GArc>(XYZ(), 5, kX, -kY, 0, 1), 1, kZ, {4, 0, 0}},
        {"an arc of radius -5",
         std::make_unique<GArc>(XYZ(), -5, kX, kY, 0.5, -0.5),
         1,
         kZ,
         {-4 * std::cos(0.5), -4 * std::sin(0.5), 0}},
        {"a polyline round a corner",
         std::make_unique<GPolyLine>(std::vector<XYZ>{{0, 0, 0}, {4, 0, 0}, {4, 4, 0}}),
         1,
         kZ,
         {0, -1, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto parallel = c.curve->offset(c.distance, c.normal);
        ASSERT_TRUE(parallel);
        expectNear(parallel->getEnd(0), c.parallelStart);
    }
    const auto parallelPolyline = cases[6].curve->offset(1);
    expectNear(parallelPolyline->evaluateTessPnts()[1], {5, -1, 0});
    EXPECT_FALSE(GArc(XYZ(), 5, kX, kY).offset(-5));    // nothing is left of it
}

TEST(Curve, ArcsBecomeEllipsesWhenDistortedInTheirPlane) {
    const GArc arc(XYZ(1, 0, 0), 2, kX, kY, 0, kPi / 2);
    struct Case {
        const char* name;
        Trf trf;
        CurveType type;
        double a, b;
    };
    const Case cases[] = {
        {"mirrored", {-kX, kY, kZ, {}}, CurveType::Arc, 2, 2},
        {"three times as big", {kX * 3, kY * 3, kZ * 3, {}}, CurveType::Arc, 6, 6},
        {"stretched along x", {kX * 3, kY, kZ, {}}, CurveType::Ellipse, 6, 2},
        {"stretched across", {kX, kY, kZ * 3, {}}, CurveType::Arc, 2, 2},
        {"sheared", {kX, kX + kY, kZ, {}}, CurveType::Ellipse, 2 * 1.6180339887498949, 2 / 1.6180339887498949},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto curve = arc.transformed(c.trf);
        ASSERT_TRUE(curve);
        EXPECT_EQ(curve->curveType(), c.type);
        double a, b;
        static_cast<const GConic&>(*curve).getRadii(a, b);
        EXPECT_NEAR(a, c.a, 1e-9);
        EXPECT_NEAR(b, c.b, 1e-9);
        expectNear(curve->getEnd(0), c.trf.point(arc.getEnd(0)));
        expectNear(curve->getEnd(1), c.trf.point(arc.getEnd(1)));
    }
    EXPECT_FALSE(projectCurveOnToPlane(arc, Plane(kX, {})));    // the arc would become a line
}

TEST(Curve, FindsTheNearestPointOfAnEllipse) {
    for (const auto& [a, b] : {std::pair(10., 1.), {1., 10.}, {3., 2.9}}) {
        const GEllipse ellipse({}, a, b, kX, kY);
        for (const double u : {-12., -9.95, -0.5, 0., 0.5, 3., 9.8})
            for (const double v : {-7., -0.3, 0., 0.02, 0.9, 9.7}) {
                SCOPED_TRACE(testing::Message() << a << " x " << b << ", from " << u << ", " << v);
                double parameter = 0, distance = 0;
                ASSERT_EQ(ellipse.closestPoint({u, v, 0}, parameter, &distance), 0);
                for (int i = 0; i < 200; ++i)
                    EXPECT_LE(distance, vecDist({u, v, 0}, ellipse.evaluate(i * kPi / 100).point) + 1e-12);
            }
    }
}

TEST(Curve, BoxesIncludeTheBulgeOfArcs) {
    const GArc halfCircle(XYZ(0, 0, 5), 2, kX, kY, 0, kPi);
    const BBox box = halfCircle.getBBox();
    expectNear(box.min, {-2, 0, 5});
    expectNear(box.max, {2, 2, 5});

    const XYZ diagonal = (kX + kZ) / std::sqrt(2.);
    const BBox boxOfTiltedCircle = GArc(XYZ(), 2, diagonal, kY).getBBox();
    expectNear(boxOfTiltedCircle.max, {std::sqrt(2.), 2, std::sqrt(2.)});
}

TEST(Curve, IntersectsOthers) {
    const GLine lineAlongX(XYZ(0, 0, 0), XYZ(10, 0, 0)), lineAlongY(XYZ(5, -5, 0), XYZ(5, 5, 0));
    const GArc circle(XYZ(5, 0, 0), 3, kX, kY);
    // clang-format off
    struct Case { const char* name; const GCurve& a; std::unique_ptr<GCurve> b; bool beyondEnds; CurveMeeting meeting; std::vector<double> parametersOnA; };
    const Case cases[] = {
        {"crossing lines",             lineAlongX, lineAlongY.copy(),                                       false, CurveMeeting::Point,   {0.5}},
        {"lines that end before",      lineAlongX, std::make_unique<GLine>(XYZ(5, 1, 0), XYZ(5, 5, 0)),     false, CurveMeeting::None,    {}},
        {"the same, prolonged",        lineAlongX, std::make_unique<GLine>(XYZ(5, 1, 0), XYZ(5, 5, 0)),     true,  CurveMeeting::Point,   {0.5}},
        {"beyond its own end",         lineAlongX, std::make_unique<GLine>(XYZ(12, 1, 0), XYZ(12, 5, 0)),   true,  CurveMeeting::Point,   {1.2}},
        {"lines that pass each other", lineAlongX, std::make_unique<GLine>(XYZ(5, -1, 1), XYZ(5, 5, 1)),    false, CurveMeeting::None,    {}},
        {"parallel lines",             lineAlongX, std::make_unique<GLine>(XYZ(0, 1, 0), XYZ(9, 1, 0)),     true,  CurveMeeting::None,    {}},
        {"one line over the other",    lineAlongX, std::make_unique<GLine>(XYZ(12, 0, 0), XYZ(9, 0, 0)),    false, CurveMeeting::Overlap, {}},
        {"lines end to end",           lineAlongX, std::make_unique<GLine>(XYZ(10, 0, 0), XYZ(19, 0, 0)),   false, CurveMeeting::Point,   {1}},
        {"line and circle",            lineAlongX, circle.copy(),                                           false, CurveMeeting::Point,   {0.2, 0.8}},
        {"line that touches a circle", circle, std::make_unique<GLine>(XYZ(0, 3, 0), XYZ(9, 3, 0)),    false, CurveMeeting::Point,   {0.25}},
        {"two circles",                circle, std::make_unique<GArc>(XYZ(5, 3, 0), 3, kX, kY),        false, CurveMeeting::Point,   {1. / 12, 5. / 12}},
        {"arcs of one circle",         circle, std::make_unique<GArc>(XYZ(5, 0, 0), 3, kX, kY, 0, 1),  false, CurveMeeting::Overlap, {}},
        {"line and polyline",          lineAlongX, std::make_unique<GPolyLine>(std::vector<XYZ>{{2, 1, 0}, {4, -1, 0}, {6, 1, 0}}), false, CurveMeeting::Point, {0.3, 0.5}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<double> parametersOnA, parametersOnB;
        EXPECT_EQ(intersectCurves(c.a, *c.b, parametersOnA, parametersOnB, c.beyondEnds), c.meeting);
        std::sort(parametersOnA.begin(), parametersOnA.end());
        EXPECT_THAT(parametersOnA, testing::Pointwise(testing::DoubleNear(1e-7), c.parametersOnA));
    }
}

TEST(Vectors, AreNotNormalizedIfNearlyZero) {
    XYZ nearlyZero(1e-12, 0, 0), v(0, 3, 4);
    double length = 0;
    EXPECT_NE(vecUnit(nearlyZero), 0);
    EXPECT_EQ(nearlyZero, XYZ(1e-12, 0, 0));
    EXPECT_EQ(vecUnit(v, &length), 0);
    EXPECT_DOUBLE_EQ(length, 5);
    expectNear(v, {0, 0.6, 0.8});
}

TEST(Angles, AreReducedToOneTurn) {
    EXPECT_DOUBLE_EQ(putInRange(-kPi / 2, kPi, 2 * kPi), 3 * kPi / 2);
    EXPECT_DOUBLE_EQ(putInRange(2 * kPi, kPi, 2 * kPi), 0);
    EXPECT_EQ(putInRange(-1e-17, kPi, 2 * kPi), 0);
    EXPECT_NEAR(putInRange(1e18, kPi, 2 * kPi), kPi, kPi);    // huge angles take no longer
    EXPECT_NEAR(vecAngle(kY, kX, kZ), 3 * kPi / 2, 1e-12);
}

TEST(Vectors, AreAlignedWithAnAxisIfNearlyParallel) {
    XYZ nearlyX(1, 1e-12, 0);
    fixInaccurateDirection(nearlyX);
    EXPECT_EQ(nearlyX, kX);
}

TEST(Transform, ComposesInvertsAndReportsWhetherItIsConformal) {
    const Trf outer(kY, -kX, kZ, {10, 0, 0}), inner = Trf::translation({1, 2, 3});
    const XYZ p(4, 5, 6);
    expectNear(Trf::concatTrf(outer, inner).point(p), outer.point(inner.point(p)));

    // clang-format off
    struct Case { const char* name; Trf trf; bool isInvertible, conformal, mirrored; };
    const Case cases[] = {
        {"turned and moved", outer,                                    true,  true,  false},
        {"mirrored",         {-kX, kY, kZ, {1, 2, 3}},                 true,  true,  true},
        {"oblique",          {kX, kX + kY, kZ, {1, 2, 3}},             true,  false, false},
        {"a thousandth",     {kX * 0.001, kY * 0.001, kZ * 0.001, {}}, true,  true,  false},
        {"flat",             {kX, kY, kX + kY, {}},                    false, false, false},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Trf inverse = c.trf;
        EXPECT_EQ(inverse.invert() == 0, c.isInvertible);
        EXPECT_EQ(Trf::concatTrf(c.trf, inverse).isIdentity(), c.isInvertible);
        bool mirrored = false;
        EXPECT_EQ(c.trf.isConformal(&mirrored), c.conformal);
        EXPECT_EQ(mirrored, c.mirrored);
    }
}
