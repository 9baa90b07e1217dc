// Imported directions, the transforms of products and mapped items, and the scales of contexts.
#include "module/common/DirectionSnapping.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationContext.h"
#include "module/import/shapes/TransformationOperator.h"
#include "tests/module/import/shapes/StepGeometry.h"

namespace {

TEST(DirectionSnapping, KeepsIntendedDirections) {
    const auto turned = [](double angle) { return XYZ(std::cos(angle), std::sin(angle), 0); };
    const double cos45 = std::sqrt(0.5);
    struct Case {
        const char* name;
        XYZ direction, expected;
    };
    const Case cases[] = {
        {"nearly x", turned(5e-7), {1, 0, 0}},
        {"nearly -y", turned(-kPi / 2 + 5e-7), {0, -1, 0}},
        {"nearly 30 degrees", turned(kPi / 6 - 5e-7), {0.8660254037844386, 0.5, 0}},
        {"nearly 135 degrees", turned(kPi * .75 + 5e-7), {-cos45, cos45, 0}},
        {"vertical except for rounding errors", {3e-7, -4e-7, 1}, {0, 0, 1}},
        {"off by two millionths", turned(2e-6), turned(2e-6)},
        {"a tenth of a degree", turned(kPi / 1800), turned(kPi / 1800)},
        {"near no such direction", {.48, .6, .64}, {.48, .6, .64}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        XYZ direction = c.direction;
        fixImportDirection(direction);
        EXPECT_TRUE(vecAlmostEqual(direction, c.expected, 1e-15)) << ::testing::PrintToString(direction);
    }
}

class ImportPlacements : public StepGeometry {
protected:
    int addLocalPlacement(int parent, const XYZ& origin, const XYZ& x = {1, 0, 0}) {
        const int relative = placement(origin, x);
        return parent ? add("IFCLOCALPLACEMENT(#%d,#%d)", parent, relative) : add("IFCLOCALPLACEMENT($,#%d)", relative);
    }
    // Returns where the placement with this number puts a point, in metres. 0 stands for no placement.
    XYZ getPosition(int number, const XYZ& point, Err expected = 0) {
        IFCImportTrfScope scope(importer.getImportInfo());
        EXPECT_EQ(processIFCObjectPlacement(number ? entity(number) : IFCAnyHandle(), session(), scope), expected);
        return importer.getImportInfo()->transformPointIfNecessary(point) / kFeetPerMetre;
    }
};

// Two buildings on a site that is turned and far from the origin, and a tree that isn't placed relative to the site.
TEST_F(ImportPlacements, StartAtTheSite) {
    const int site = addLocalPlacement(0, {600000, 200000, 400}, {0, 1, 0});
    const int firstBuilding = addLocalPlacement(site, {10, 0, 0}),
              secondBuilding = addLocalPlacement(site, {0, 30, 0}, {0, 1, 0}),
              wall = addLocalPlacement(secondBuilding, {1, 2, 3});
    const int tree = addLocalPlacement(0, {600000 - 5, 200000, 400});
    const int circular = add("IFCLOCALPLACEMENT(#%d,#%d)", last + 1, placement({}));
    const int onGrid = add("IFCGRIDPLACEMENT($,$)");
    open();
    EXPECT_THAT(getPosition(site, {1, 0, 0}), Near(XYZ(600000, 200001, 400)));
    ASSERT_EQ(setDocumentOrigin(entity(site), session()), 0);
    EXPECT_THAT(getPosition(site, {1, 0, 0}), Near(XYZ(1, 0, 0)));
    EXPECT_THAT(getPosition(firstBuilding, {1, 0, 0}), Near(XYZ(11, 0, 0)));
    EXPECT_THAT(getPosition(wall, {1, 0, 0}), Near(XYZ(-2, 32, 3)));
    EXPECT_THAT(getPosition(tree, {}), Near(XYZ(0, 5, 0)));
    EXPECT_THAT(getPosition(0, {600000, 200000, 400}), Near(XYZ()));
    getPosition(circular, {}, 1);
    getPosition(onGrid, {}, 1);
    EXPECT_THAT(importer.getImportInfo()->transformPointIfNecessary({1, 2, 3}), Near(XYZ(1, 2, 3) * kFeetPerMetre));
}

TEST_F(ImportPlacements, OfMappedItemsTurnMirrorAndScale) {
    const int x = direction({2, 0, 0}), y = direction({0, 3, 0}), minusY = direction({0, -1, 0}),
              z = direction({0, 0, 1}), origin = point({1, 0, 0});
    const int x2d = add("IFCDIRECTION((1.,0.))"), minusY2d = add("IFCDIRECTION((0.,-1.))"),
              origin2d = add("IFCCARTESIANPOINT((1.,0.))");
    struct Case {
        const char* name;
        int transformation;
        Err err;
        XYZ expected;    // where the point (1, 2, 3) goes
    };
    const Case cases[] = {
        {"no axes", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#%d,$,$)", origin), 0, {2, 2, 3}},
        {"scaled", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#%d,2.,$)", origin), 0, {3, 4, 6}},
        {"not scaled by 0", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#%d,0.,$)", origin), 0, {2, 2, 3}},
        {"turned", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,$,#%d,$,#%d)", y, origin, z), 0, {-1, 1, 3}},
        {"first axis alone", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,$,#%d,$,$)", y, origin), 0, {-1, 1, 3}},
        {"second axis alone",
         add("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,#%d,#%d,$,$)", direction({-3, 4, 0}), origin),
         0,
         {2, 2, 3}},
        {"mirrored",
         add("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,#%d,#%d,$,#%d)", x, minusY, origin, z),
         0,
         {2, -2, 3}},
        {"mirrored, third axis unset",
         add("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,#%d,#%d,$,$)", x, minusY, origin),
         0,
         {2, -2, 3}},
        {"with y upwards", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,#%d,#%d,$,$)", x, z, origin), 0, {2, -3, 2}},
        {"stretched", add("IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#%d,2.,$,3.,$)", origin), 0, {3, 6, 6}},
        {"flat", add("IFCCARTESIANTRANSFORMATIONOPERATOR2D(#%d,#%d,#%d,2.)", x2d, minusY2d, origin2d), 0, {3, -4, 3}},
        {"parallel axes", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,$,#%d,$,#%d)", z, origin, z), 1, {1, 2, 3}},
        {"too large a scale", add("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#%d,1E300,$)", origin), 1, {1, 2, 3}},
    };
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        IFCImportTrfScope scope(importer.getImportInfo());
        EXPECT_EQ(processIFCCartesianTransformationOperator(entity(c.transformation), scope), c.err);
        EXPECT_THAT(importer.getImportInfo()->transformPointIfNecessary({1, 2, 3}), Near(c.expected * kFeetPerMetre));
    }
}

using RepresentationContexts = StepGeometry;

TEST_F(RepresentationContexts, HaveTheScaleOfTheFile) {
    const int context = add("IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,0.001,#%d,$)", placement({5, 0, 0}));
    const int plan = add("IFCGEOMETRICREPRESENTATIONSUBCONTEXT('Plan','Model',*,*,*,*,#%d,50.,.PLAN_VIEW.,$)", context);
    const int circular =
        add("IFCGEOMETRICREPRESENTATIONSUBCONTEXT('Plan','Model',*,*,*,*,#%d,$,.PLAN_VIEW.,$)", last + 1);
    open();
    double scale = 0;
    ASSERT_EQ(processIFCGeometricRepresentationContext(entity(plan), scale), 0);
    EXPECT_EQ(scale, 50);
    EXPECT_NE(processIFCGeometricRepresentationContext(entity(circular), scale), 0);
    EXPECT_NE(processIFCGeometricRepresentationContext({}, scale), 0);
}

}    // namespace
