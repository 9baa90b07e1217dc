#include "host/elements/components/Sweeps.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DBView.h"
#include "host/geometry/solids/Geometry.h"
#include "tests/module/families/EditedWindow.h"

namespace {

struct DimensionedWindow : EditedWindow {
    const ElementId view = DBViewPlan::create(document, family.getDummyRefId(0), "Plan")->getId();
    const ElementId block = addBlock();
    const GLine horizontal{{0, 0, 0}, {5, 0, 0}}, diagonal{{0, 0, 0}, {4, 4, 0}};

    GeomRef side(ElementId solid, const XYZ& outwards) const {
        for (const Face& face : form(solid).getGeometry()->faces())
            if (vecAlmostEqual(face.getOutwardNormal(), outwards)) return {solid, face.getId()};
        ADD_FAILURE() << "no such side";
        return {};
    }
    GeomRef draw(const GCurve& curve) {
        ElementId made;
        EXPECT_EQ(KIVDataAPI::createSymbolicCurve(&document, curve, ground, &made), 0);
        return {made};
    }
};

GArc arcFrom(double startAngle, double endAngle) { return {{0, 0, 0}, 3, {1, 0, 0}, {0, 1, 0}, startAngle, endAngle}; }

const struct {
    const char* name;
    double measure;
    std::function<Err(DimensionedWindow&, ElementId* made)> build;
} kDimensions[] = {
    {"from side to side", 4,
     [](DimensionedWindow& w, ElementId* made) {
         return KIVDataAPI::createNewLinearDimension(&w.document, w.style, {0, -1, 0}, {1, 0, 0}, {0, 0, 1}, w.view,
                                                     {w.side(w.block, {-1, 0, 0}), w.side(w.block, {1, 0, 0})}, made);
     }},
    {"height above a level", 2,
     [](DimensionedWindow& w, ElementId* made) {
         return KIVDataAPI::createNewLinearDimension(&w.document, w.style, {0, 0, 0}, {0, 0, 1}, {0, 1, 0}, w.view,
                                                     {{w.family.getDummyRefId(0)}, w.side(w.block, {0, 0, 1})}, made);
     }},
    {"sharp angle", kPi / 4,
     [](DimensionedWindow& w, ElementId* made) {
         return KIVDataAPI::createNewAngularDimension(&w.document, w.style, w.view, arcFrom(0, kPi / 4),
                                                      w.draw(w.horizontal), w.draw(w.diagonal), made);
     }},
    {"blunt angle beside it", 3 * kPi / 4,
     [](DimensionedWindow& w, ElementId* made) {
         return KIVDataAPI::createNewAngularDimension(&w.document, w.style, w.view, arcFrom(kPi / 4, kPi),
                                                      w.draw(w.horizontal), w.draw(w.diagonal), made);
     }},
    {"part of an arc", 3 * kPi / 4,
     [](DimensionedWindow& w, ElementId* made) {
         return KIVDataAPI::createNewArcLengthDimension(&w.document, w.style, w.view, arcFrom(0, kPi / 4),
                                                        w.draw(arcFrom(-1, 2)), w.draw(w.horizontal),
                                                        w.draw(w.diagonal), made);
     }},
    {"radius", 3,
     [](DimensionedWindow& w, ElementId* made) {
         return KIVDataAPI::createNewRadialDimension(&w.document, w.style, w.view, {0, 0, 0}, w.draw(arcFrom(0, 1)),
                                                     {0, 0, 1}, made);
     }},
};

TEST(KIVDimensions, MeasureWhatTheyReferTo) {
    for (const auto& c : kDimensions) {
        SCOPED_TRACE(c.name);
        DimensionedWindow window;
        ElementId made;
        ASSERT_EQ(c.build(window, &made), 0);
        const auto* dimension = window.document.getElementAs<Dimension>(made);
        ASSERT_TRUE(dimension);
        double measure = 0;
        EXPECT_EQ(getMeasure(*dimension, measure), 0);
        EXPECT_NEAR(measure, c.measure, 1e-9);
        EXPECT_EQ(dimension->getOwnerFamilyId(), window.family.getId());
    }
}

TEST(KIVDimensions, KeepMeasuringAWallThatGetsAnOpening) {
    DimensionedWindow window;
    const VWall& wall = *findHostWallInFamily(window.family);
    std::vector<GeomRef> sides;
    for (const Face& face : wall.getGeometry()->faces())
        if (std::abs(face.getOutwardNormal().y) > 0.9) sides.push_back({wall.getId(), face.getId()});
    const ElementId verticalPlane = createNewSketchPlane(window.document, Plane({0, -1, 0}, {})).getId();
    ElementId made;
    ASSERT_EQ(KIVDataAPI::createNewLinearDimension(&window.document, window.style, {}, {0, 1, 0}, {0, 0, 1},
                                                   window.view, sides, &made),
              0);
    ASSERT_EQ(KIVDataAPI::createOpening(&window.document, wall.getId(), verticalPlane,
                                        CurveLoop::polygon({{0, 0, 1}, {3, 0, 1}, {3, 0, 4}, {0, 0, 4}}), nullptr),
              0);
    double thickness = 0;
    EXPECT_EQ(getMeasure(*window.document.getElementAs<Dimension>(made), thickness), 0);
    EXPECT_NEAR(thickness, wall.getWidth(), 1e-9);
}

TEST(KIVDimensions, AlignOnlyCoplanarFaces) {
    DimensionedWindow window;
    const ElementId neighbour = window.addBlock(kSolid, {4, 0, 0});
    const GeomRef side = window.side(window.block, {1, 0, 0}), touchingSide = window.side(neighbour, {-1, 0, 0}),
                  farSide = window.side(neighbour, {1, 0, 0});
    ElementId made;
    EXPECT_EQ(KIVDataAPI::createNewAlignment(&window.document, window.view, side, farSide, &made), 5);
    EXPECT_EQ(KIVDataAPI::createNewAlignment(&window.document, window.view, side, touchingSide, &made), 0);
    const auto* alignment = window.document.getElementAs<Alignment>(made);
    ASSERT_TRUE(alignment);
    EXPECT_EQ(alignment->getRef(1), touchingSide);
    ASSERT_EQ(window.document.setOwnerFamilyId({}), 0);
    // Faces can also be aligned in a project.
    EXPECT_EQ(KIVDataAPI::createNewAlignment(&window.document, window.view, side, touchingSide, nullptr), 0);
}

// A handrail with a profile of 2 by 2 feet, measured from its centre.
TEST(KIVDimensions, MeasureFromTheCentreOfProfiles) {
    DimensionedWindow window;
    ADocument& document = window.document;
    CurveLoop path(true);
    path.append(GLine({0, 0, 3}, {10, 0, 3}));
    const ElementId plane = createNewSketchPlane(document, Plane({0, 0, 1}, {0, 0, 3})).getId();
    ElementId rail, made;
    ASSERT_EQ(KIVDataAPI::createSweep(&document, plane, kSolid, {.loops = {window.rectangle({-1, -1, 0}, 2, 2)}}, path,
                                      nullptr, &rail),
              0);
    const std::vector<ElementId> centrePlanes = document.getIdsWithDeleted<ProfileCentrePlane>();
    ASSERT_EQ(centrePlanes.size(), 2);
    for (const XYZ& direction : {XYZ(0, 1, 0), XYZ(0, 0, 1)}) {
        const auto centrePlane = std::ranges::find_if(centrePlanes, [&](ElementId id) {
            return vecsAreParallel(document.getElementAs<ProfileCentrePlane>(id)->getPlane().getNorm(), direction);
        });
        ASSERT_NE(centrePlane, centrePlanes.end());
        ASSERT_EQ(KIVDataAPI::createNewLinearDimension(&document, window.style, {0, 0, 3}, direction, {1, 0, 0}, {},
                                                       {{*centrePlane}, window.side(rail, direction)}, &made),
                  0);
        double measure = 0;
        EXPECT_EQ(getMeasure(*document.getElementAs<Dimension>(made), measure), 0);
        EXPECT_NEAR(measure, 1, 1e-9);
    }
    ASSERT_EQ(document.deleteElementAndChildren(rail), 0);
    for (const ElementId centrePlane : centrePlanes) EXPECT_FALSE(document.getElement(centrePlane));
}

}    // namespace
