#include "host/elements/sketch/DBView.h"
#include "host/geometry/solids/Geometry.h"
#include "tests/module/families/EditedWindow.h"

namespace {

struct DimensionedWindow : EditedWindow {
    const ElementId view = DBViewPlan::create(document, family.getDummyRefId(0), "Plan")->getId();
    const ElementId block = addBlock();
    const GLine along{{0, 0, 0}, {5, 0, 0}}, slope{{0, 0, 0}, {4, 4, 0}};

    GeomRef side(ElementId solid, const XYZ& outwards) const {
        for (const Face& face : form(solid).getGeometry()->faces())
            if (vecAlmostEqual(face.getOutwardNormal(), outwards)) return {solid, face.getId()};
        return ADD_FAILURE() << "no such side", GeomRef();
    }
    GeomRef draw(const GCurve& curve) {
        ElementId made;
        EXPECT_EQ(KIVDataAPI::createSymbolicCurve(&document, curve, ground, &made), 0);
        return {made};
    }
};
using Window = DimensionedWindow;

GArc arcFrom(double start, double end) { return {{0, 0, 0}, 3, {1, 0, 0}, {0, 1, 0}, start, end}; }

const struct {
    const char* name;
    double measure;
    std::function<Err(Window&, ElementId* made)> build;
} kDimensions[] = {
    {"from side to side", 4, [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewLinearDimension(&w.document, w.style, {0, -1, 0}, {1, 0, 0}, {0, 0, 1}, w.view,
                                                     {w.side(w.block, {-1, 0, 0}), w.side(w.block, {1, 0, 0})}, made);
     }},
    {"height above a level", 2, [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewLinearDimension(&w.document, w.style, {0, 0, 0}, {0, 0, 1}, {0, 1, 0}, w.view,
                                                     {{w.family.getDummyRefId(0)}, w.side(w.block, {0, 0, 1})}, made);
     }},
    {"sharp angle", kPi / 4, [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewAngularDimension(&w.document, w.style, w.view, arcFrom(0, kPi / 4), w.draw(w.along), w.draw(w.slope), made);
     }},
    {"blunt angle beside it", 3 * kPi / 4, [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewAngularDimension(&w.document, w.style, w.view, arcFrom(kPi / 4, kPi), w.draw(w.along), w.draw(w.slope), made);
     }},
    {"part of an arc", 3 * kPi / 4, [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewArcLengthDimension(&w.document, w.style, w.view, arcFrom(0, kPi / 4), w.draw(arcFrom(-1, 2)), w.draw(w.along),
                                                        w.draw(w.slope), made);
     }},
    {"radius", 3, [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewRadialDimension(&w.document, w.style, w.view, {0, 0, 0}, w.draw(arcFrom(0, 1)), {0, 0, 1}, made);
     }},
};

TEST(KIVDimensions, MeasureWhatTheyReferTo) {
    for (const auto& c : kDimensions) {
        SCOPED_TRACE(c.name);
        Window window;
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

TEST(KIVDimensions, AlignOnlyWhatLiesInOnePlace) {
    Window window;
    const ElementId neighbour = window.addBlock(kSolid, {4, 0, 0});
    const GeomRef side = window.side(window.block, {1, 0, 0}), next = window.side(neighbour, {-1, 0, 0}), far = window.side(neighbour, {1, 0, 0});
    ElementId made;
    EXPECT_EQ(KIVDataAPI::createNewAlignment(&window.document, window.view, side, far, &made), 5);
    EXPECT_EQ(KIVDataAPI::createNewAlignment(&window.document, window.view, side, next, &made), 0);
    const auto* alignment = window.document.getElementAs<Alignment>(made);
    ASSERT_TRUE(alignment);
    EXPECT_EQ(alignment->getRef(1), next);
    window.document.setOwnerFamilyId({});
    EXPECT_EQ(KIVDataAPI::createNewAlignment(&window.document, window.view, side, next, nullptr), 0);    // in a project, too
}

}  // namespace
