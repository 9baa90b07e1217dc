#include <gmock/gmock.h>

#include "host/geometry/solids/CoarseFacets.h"
#include "host/geometry/solids/Solids.h"
#include "tests/host/geometry/solids/SolidChecks.h"

TEST(Prism, HasTheExpectedVolumeAreaAndBoundingBox) {
    CurveLoop ellipse;
    ellipse.append(std::make_unique<GEllipse>(XYZ(), 3, 1, kX, kY));
    CurveLoop slot;    // bulges inwards at one end
    slot.append(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(6, 0, 0)));
    slot.append(std::make_unique<GArc>(XYZ(6, 1, 0), 1, -kY, -kX, 0, kPi));
    slot.append(std::make_unique<GLine>(XYZ(6, 2, 0), XYZ(0, 2, 0)));
    slot.append(std::make_unique<GLine>(XYZ(0, 2, 0), XYZ(0, 0, 0)));

    struct Case {
        const char* name;
        std::vector<CurveLoop> loops;
        std::size_t faces;
        double profileArea, profilePerimeter;
        XYZ min, max;
    };
    const Case cases[] = {
        {"a box", {rectangle(0, 0, 4, 3)}, 6, 12, 14, {0, 0, 0}, {4, 3, 0}},
        {"a hole", {rectangle(0, 0, 9, 9), rectangle(1, 1, 2, 2)}, 10, 77, 44, {0, 0, 0}, {9, 9, 0}},
        {"three holes",
         {rectangle(0, 0, 9, 9), rectangle(1, 1, 2, 2), rectangle(6, 1, 2, 2), rectangle(3, 5, 3, 3)},
         18,
         64,
         64,
         {0, 0, 0},
         {9, 9, 0}},
        {"an L",
         {CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 1, 0}, {1, 1, 0}, {1, 3, 0}, {0, 3, 0}})},
         8,
         6,
         14,
         {0, 0, 0},
         {4, 3, 0}},
        {"a point on a side",
         {CurveLoop::polygon({{0, 0, 0}, {2, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}})},
         7,
         12,
         14,
         {0, 0, 0},
         {4, 3, 0}},
        {"a cylinder", {circle({5, 5, 0}, 2)}, 4, 4 * kPi, 4 * kPi, {3, 3, 0}, {7, 7, 0}},
        {"a tube", {circle({5, 5, 0}, 2), circle({5, 5, 0}, 1)}, 6, 3 * kPi, 6 * kPi, {3, 3, 0}, {7, 7, 0}},
        {"a hollow end", {slot}, 6, 12 - kPi / 2, 14 + kPi, {0, 0, 0}, {6, 2, 0}},
        {"an elliptic column", {ellipse}, 4, 3 * kPi, 13.3648932, {-3, -1, 0}, {3, 1, 0}},
    };
    for (const Case& c : cases) {
        for (const double height : {5., -5.}) {
            SCOPED_TRACE(testing::Message() << c.name << ", " << height);
            const auto solid = prism(c.loops, height);
            expectValidSolid(*solid);
            EXPECT_EQ(solid->faces().size(), c.faces);
            EXPECT_NEAR(solid->getVolume(), 5 * c.profileArea, 1e-9);
            EXPECT_NEAR(solid->getArea(), 2 * c.profileArea + 5 * c.profilePerimeter, 0.005 * c.profilePerimeter);
            BBox box;
            ASSERT_EQ(solid->computeBBoxes(box), 0);
            EXPECT_TRUE(vecAlmostEqual(box.min, c.min + kZ * std::min(0., height)));
            EXPECT_TRUE(vecAlmostEqual(box.max, c.max + kZ * std::max(0., height)));
        }
    }
}

TEST(Prism, RecordsTheCurveOfEachSide) {
    const auto solid = prism({rectangle(0, 0, 4, 3)}, 5);
    std::vector<int> curveIndices;
    for (const Face& face : solid->faces()) {
        EXPECT_EQ(face.getHist().madeBy, 99);
        if (face.getHist().kind == FaceHist::Side) curveIndices.push_back(face.getHist().tag);
        EXPECT_EQ(face.getHist().kind == FaceHist::End, face.getOutwardNormal() == kZ);
    }
    EXPECT_THAT(curveIndices, testing::ElementsAre(0, 1, 2, 3));
}

TEST(Prism, CanBeOblique) {
    const std::vector<CurveLoop> loops{rectangle(0, 0, 4, 3)};
    const XYZ tilted = (kZ + kX) / std::sqrt(2.);
    Geometry oblique;
    ASSERT_EQ(oblique.extrudeCurveLoops(loops, tilted, 5 * std::sqrt(2.)), 0);
    expectValidSolid(oblique);
    EXPECT_NEAR(oblique.getVolume(), 60, 1e-9);
}

TEST(Prism, RefusesInvalidInputAndStaysUnchanged) {
    CurveLoop open(true);
    open.append(std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(4, 0, 0)));
    open.append(std::make_unique<GLine>(XYZ(4, 0, 0), XYZ(4, 4, 0)));
    // clang-format off
    struct Case { const char* name; std::vector<CurveLoop> loops; XYZ direction; double depth; };
    const Case cases[] = {
        {"nothing",                 {},                                                kZ, 5},
        {"an open loop",            {open},                                            kZ, 5},
        {"along its own plane",     {rectangle(0, 0, 4, 3)},                           kX, 5},
        {"no depth",                {rectangle(0, 0, 4, 3)},                           kZ, 0},
        {"no direction",            {rectangle(0, 0, 4, 3)},                           {}, 5},
        {"not a number",            {rectangle(0, 0, 4, 3)},                           kZ, NAN},
        {"endless",                 {rectangle(0, 0, INFINITY, 3)},                    kZ, 5},
        {"farther than the moon",   {rectangle(1e15, 0, 4, 3)},                        kZ, 5},
        {"a circle of no size",     {circle({0, 0, 0}, NAN)},                          kZ, 5},
        {"a hole in another plane", {rectangle(0, 0, 9, 9), rectangle(1, 1, 1, 1, 2)}, kZ, 5},
        {"more hole than profile",  {rectangle(0, 0, 2, 2), rectangle(0, 0, 9, 9)},    kZ, 5},
    };
    // clang-format on
    const auto original = prism({rectangle(0, 0, 1, 1)}, 1);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto solid = original->copy();
        EXPECT_NE(solid->extrudeCurveLoops(c.loops, c.direction, c.depth), 0);
        EXPECT_EQ(solid->faces().size(), 6u);
        EXPECT_NEAR(solid->getVolume(), 1, 1e-12);
    }
}

TEST(Geometry, StaysValidWhenTransformed) {
    const auto original = prism({rectangle(0, 0, 9, 9), circle({3, 3, 0}, 2)}, 5);
    const double volume = original->getVolume();
    EXPECT_NEAR(volume, 5 * (81 - 4 * kPi), 1e-9);
    const auto pierced = prism({circle({}, 3)}, 5), box = prism({rectangle(-4, -1, 8, 2, 1)}, 2);
    ASSERT_EQ(booleanSolidsCopySecondOperand(*pierced, *box, BooleanType::Difference), 0);
    // clang-format off
    struct Case { const char* name; Trf trf; double volumeFactor; };
    const Case cases[] = {
        {"moved",     Trf::translation({1, 2, 3}),  1},
        {"turned",    Trf::rotation({1, 1, 1}, 1),  1},
        {"mirrored",  {-kX, kY, kZ, {5, 0, 0}},     1},
        {"stretched", {kX * 2, kY, kZ, {}},         2},
        {"stretched across", {kX, kY * 2, kZ, {}},  2},
        {"sheared and mirrored", {-kX, kY, kX + kZ, {}}, 1},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto solid = original->copy();
        ASSERT_EQ(solid->transform(c.trf), 0);
        expectValidSolid(*solid);
        EXPECT_NEAR(solid->getVolume(), volume * c.volumeFactor, 1e-9);
        EXPECT_EQ(solid->faces()[0].getHist().madeBy, 99);
        const auto transformedPierced = pierced->copy();
        ASSERT_EQ(transformedPierced->transform(c.trf), 0);
        expectValidSolid(*transformedPierced);
    }
    const auto solid = original->copy();
    EXPECT_NE(solid->transform({kX, kY, {}, {}}), 0);
    expectValidSolid(*solid);
}

TEST(Geometry, StaysWatertightInCoarseCopies) {
    CurveLoop segment;
    segment.append(std::make_unique<GArc>(XYZ(), 2, kX, kY, 0, kPi / 6));
    segment.append(std::make_unique<GLine>(segment.first()->getEnd(1), segment.first()->getEnd(0)));
    const struct {
        const char* name;
        std::vector<CurveLoop> loops;
        double maxVolumeLossRatio, maxTriangleRatio;
    } cases[] = {
        {"a tube", {circle({}, 2), circle({}, 1)}, 0.03, 0.33},
        {"an arc's segment", {segment}, 0.3, 0.7},
        {"a box", {rectangle(0, 0, 2, 3)}, 1e-9, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto solid = prism(c.loops, 5);
        const std::unique_ptr<const Geometry> coarse = makeCoarseCopy(*solid);
        EXPECT_TRUE(coarse->getFacets().getBoundaries().empty());
        EXPECT_NEAR(coarse->getFacets().getVolume(), solid->getVolume(), c.maxVolumeLossRatio * solid->getVolume());
        EXPECT_LE(coarse->getFacets().triangles.size(), c.maxTriangleRatio * solid->getFacets().triangles.size());
    }
}

TEST(Geometry, AddsAndRemovesFaces) {
    const auto solid = prism({rectangle(0, 0, 2, 3)}, 4);
    solid->addGeometry(*prism({rectangle(10, 0, 1, 1)}, 1));
    expectValidSolid(*solid);
    EXPECT_EQ(solid->faces().size(), 12u);
    EXPECT_NEAR(solid->getVolume(), 25, 1e-12);

    const Face& top = *std::find_if(solid->faces().begin(), solid->faces().end(),
                                    [](const Face& f) { return f.getOutwardNormal() == kZ; });
    const int id = top.getId();
    solid->removeFace(top);
    EXPECT_FALSE(solid->getFaceById(id));
    EXPECT_TRUE(solid->isGeometryOpen());
    EXPECT_EQ(solid->getFacets().getBoundaries().size(), 1u);
    EXPECT_EQ(solid->getVolume(), 0);

    Geometry copy;
    copy = *solid;
    EXPECT_EQ(copy.faces().size(), 11u);
    EXPECT_EQ(copy.faces()[0].getId(), solid->faces()[0].getId());
}

TEST(Geometry, FindsWhetherAPointIsInAFace) {
    const auto solid = prism({rectangle(0, 0, 9, 9), rectangle(1, 1, 2, 2)}, 5);
    const Face& top = *std::find_if(solid->faces().begin(), solid->faces().end(),
                                    [](const Face& f) { return f.getOutwardNormal() == kZ; });
    struct Case {
        const char* name;
        XYZ point;
        PointInFace location;
    };
    const Case cases[] = {
        {"in the face", {5, 5, 5}, PointInFace::Inside},
        {"in its hole", {2, 2, 5}, PointInFace::Outside},
        {"on the hole's edge", {1, 2, 5}, PointInFace::OnBoundary},
        {"on a corner", {9, 9, 5}, PointInFace::OnBoundary},
        {"beside it", {10, 5, 5}, PointInFace::Outside},
        {"below it", {5, 5, 4}, PointInFace::Outside},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        PointInFace location;
        ASSERT_EQ(top.pntxyzWithinFace(c.point, location), 0);
        EXPECT_EQ(location, c.location);
    }
    XYZ inside;
    PointInFace location;
    ASSERT_EQ(top.findAPointInsideFace(inside), 0);
    ASSERT_EQ(top.pntxyzWithinFace(inside, location), 0);
    EXPECT_EQ(location, PointInFace::Inside);
}
