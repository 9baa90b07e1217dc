#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "host/elements/components/NewFamily.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/sketch/Sketch.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/import/creation/families/ExtrusionBuilder.h"
#include "module/import/shapes/RepresentationReader.h"
#include "module/import/shapes/solids/ExtrusionData.h"
#include "tests/module/import/shapes/StepGeometry.h"

namespace {

// Lengths are in metres.
class Solids : public StepGeometry {
protected:
    struct Measured {
        double volume = 0;
        BBox box;
        int solids = 0;
    };

    int frame(const XYZ& origin, const XYZ& z, const XYZ& x) {
        return add("IFCAXIS2PLACEMENT3D(#%d,#%d,#%d)", point(origin), direction(z), direction(x));
    }
    int rectangle(double width, double depth, double x = 0, double y = 0) {
        const int middle = add("IFCCARTESIANPOINT((%.17g,%.17g))", x, y);
        return add("IFCRECTANGLEPROFILEDEF(.AREA.,$,#%d,%.17g,%.17g)", add("IFCAXIS2PLACEMENT2D(#%d,$)", middle), width,
                   depth);
    }
    int hollowRectangle(double width, double depth, double thickness, double outerRadius = 0) {
        const int middle = add("IFCAXIS2PLACEMENT2D(#%d,$)", add("IFCCARTESIANPOINT((0.,0.))"));
        return add("IFCRECTANGLEHOLLOWPROFILEDEF(.AREA.,$,#%d,%.17g,%.17g,%.17g,$,%.17g)", middle, width, depth,
                   thickness, outerRadius);
    }
    // A profile of 4 by 4 with a hole of 2 by 1 that overlaps its edge, and another one outside.
    int rectangleWithMisplacedHoles() {
        const auto hole = [&](double left, double right) {
            return polyline({{left, 1, 0}, {right, 1, 0}, {right, 2, 0}, {left, 2, 0}, {left, 1, 0}});
        };
        const int outline = polyline({{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}, {0, 0, 0}});
        return add("IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#%d,(#%d,#%d))", outline, hole(3, 5), hole(7, 8));
    }
    int extrude(int profile, double depth, const XYZ& along = {0, 0, 1}, int position = 0) {
        return add("IFCEXTRUDEDAREASOLID(#%d,#%d,#%d,%.17g)", profile, position ? position : placement({}),
                   direction(along), depth);
    }
    // A quarter ring. Its circular section lies in the plane z = 0 and is revolved about a line beside it.
    int bend(double radius, double sectionRadius) {
        const int circle = add("IFCCIRCLEPROFILEDEF(.AREA.,$,#%d,%.17g)",
                               add("IFCAXIS2PLACEMENT2D(#%d,$)", add("IFCCARTESIANPOINT((0.,0.))")), sectionRadius);
        return add("IFCREVOLVEDAREASOLID(#%d,#%d,#%d,90.)", circle, placement({}),
                   add("IFCAXIS1PLACEMENT(#%d,#%d)", point({radius, 0, 0}), direction({0, 1, 0})));
    }
    // Sweeps along x and then along y.
    int sweepAroundCorner(int profile, int surface) {
        return add("IFCSURFACECURVESWEPTAREASOLID(#%d,#%d,#%d,0.,2.,#%d)", profile, placement({}),
                   polyline({{0, 0, 0}, {3, 0, 0}, {3, 4, 0}}), surface);
    }
    int addMappedItem(int item, const std::string& transformation) {
        const int representation = add("IFCSHAPEREPRESENTATION($,$,$,(#%d))", item);
        const int map = add("IFCREPRESENTATIONMAP(#%d,#%d)", placement({}), representation);
        return add("IFCMAPPEDITEM(#%d,#%d)", map, add(transformation.c_str()));
    }

    static Measured measure(const GGroup& group) {
        Measured shape;
        for (int i = 0; i < group.numSubNodes(); ++i) {
            const auto& solid = dynamic_cast<const Geometry&>(*group.getSubNode(i));
            BBox box;
            EXPECT_EQ(solid.computeBBoxes(box), 0);
            shape.box.add(box);
            shape.volume += solid.getVolume() * std::pow(0.3048, 3);
            ++shape.solids;
        }
        shape.box.min *= 0.3048, shape.box.max *= 0.3048;
        return shape;
    }
};

TEST_F(Solids, KeepTheirPositionAndVolume) {
    const int wall = extrude(rectangle(4, 0.2), 3), block = extrude(rectangle(2, 1, 3, 0), 1);
    const int axes[] = {direction({1, 0, 0}), direction({0, 1, 0}), direction({0, 0, 1})};
    const int left = direction({-1, 0, 0}), down = direction({0, 0, -1}), origin = point({}),
              shiftedOrigin = point({5, 0, 0});
    const auto formatted = [](const char* format, auto... arguments) {
        return AString::format(AString(format), arguments...).toUtf8();
    };
    const int parts = add("IFCCOMPOSITEPROFILEDEF(.AREA.,$,(#%d,#%d),$)", rectangle(1, 1), rectangle(1, 1, 4, 0));
    const int scaledParts =
        add("IFCDERIVEDPROFILEDEF(.AREA.,$,#%d,#%d,$)", parts,
            add("IFCCARTESIANTRANSFORMATIONOPERATOR2D($,$,#%d,2.)", add("IFCCARTESIANPOINT((0.,0.))")));
    const int touchingSquares = add(
        "IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#%d)",
        polyline({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {2, 1, 0}, {2, 2, 0}, {1, 2, 0}, {1, 1, 0}, {0, 1, 0}, {0, 0, 0}}));
    const double bendVolume = kPi * 0.01 * kPi / 2;
    const int ground = add("IFCPLANE(#%d)", placement({})), rail = rectangle(0.2, 0.1);
    const int wallSurface = add("IFCSURFACEOFLINEAREXTRUSION(#%d,#%d,#%d,1.)", rail, placement({}), axes[2]);
    const int line = add("IFCLINE(#%d,#%d)", origin, add("IFCVECTOR(#%d,2.)", axes[1]));
    // The corners of the hole cut through the rounded ones of the tube, so only a part of each quarter disc is left.
    const double r = 0.05, distanceToHole = 0.045, halfChord = std::sqrt(r * r - distanceToHole * distanceToHole);
    const double totalCornerArea =
        kPi * r * r -
        4 * (distanceToHole * halfChord + r * r / 2 * (std::asin(distanceToHole / r) - std::asin(halfChord / r)));
    // clang-format off
    struct Case { const char* name; int item; double volume; XYZ min, max; int solids = 1; };
    const Case cases[] = {
        {"upright",          wall,                                                                    2.4,   {-2, -0.1, 0}, {2, 0.1, 3}},
        {"downwards",        extrude(rectangle(4, 0.2), 3, {0, 0, -2}),                               2.4,   {-2, -0.1, -3}, {2, 0.1, 0}},
        {"placed",           extrude(rectangle(4, 0.2), 3, {0, 0, 1}, placement({10, 20, 30}, {0, 1, 0})), 2.4, {9.9, 18, 30}, {10.1, 22, 33}},
        {"lying",            extrude(rectangle(4, 0.2), 3, {0, 0, 1}, frame({}, {1, 0, 0}, {0, 1, 0})), 2.4, {0, -2, -0.1}, {3, 2, 0.1}},
        {"leaning",          extrude(rectangle(4, 0.2), 5, {0, 0.6, 0.8}),                            3.2,   {-2, -0.1, 0}, {2, 3.1, 4}},
        {"leaning a little", extrude(rectangle(1, 1), 10, {0, 0.001, 1}),                             10,    {-0.5, -0.5, 0}, {0.5, 0.51, 10}},
        {"with a hole",      extrude(hollowRectangle(4, 2, 0.5), 3),                                  15,    {-2, -1, 0}, {2, 1, 3}},
        {"open corners",     extrude(hollowRectangle(0.2, 0.2, 0.005, r), 3),                         3 * (4 * 0.1 * 0.005 + totalCornerArea), {-0.1, -0.1, 0}, {0.1, 0.1, 3}},
        {"holes anywhere",   extrude(rectangleWithMisplacedHoles(), 3),                               45,    {0, 0, 0}, {4, 4, 3}},
        {"leaning, hollow",  extrude(hollowRectangle(4, 2, 0.5), 5, {0, 0.6, 0.8}),                   20,    {-2, -1, 0}, {2, 4, 4}},
        {"thin",             extrude(rectangle(1, 1), 0.001),                                         0.001, {-0.5, -0.5, 0}, {0.5, 0.5, 0.001}},
        {"in two parts",     extrude(parts, 2),                                                       4,     {-0.5, -0.5, 0}, {4.5, 0.5, 2}, 2},
        {"touching in a corner", extrude(touchingSquares, 2),                                         4,     {0, 0, 0}, {2, 2, 2}, 2},
        {"in scaled parts",  extrude(scaledParts, 2),                                                 16,    {-1, -1, 0}, {9, 1, 2}, 2},
        {"larger",           addMappedItem(wall, formatted("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#%d,2.,$)", shiftedOrigin)), 2.4 * 8, {1, -0.2, 0}, {9, 0.2, 6}},
        {"stretched",        addMappedItem(wall, formatted("IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#%d,2.,$,1.,3.)", origin)),
                                                                                                      2.4 * 6, {-4, -0.1, 0}, {4, 0.1, 9}},
        {"mirrored",         addMappedItem(block, formatted("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,#%d,#%d,$,#%d)", left, axes[1], origin, axes[2])),
                                                                                                      2,     {-4, -0.5, 0}, {-2, 0.5, 1}},
        {"a block",          add("IFCBLOCK(#%d,2.,3.,4.)", placement({1, 0, 0})),                     24,    {1, 0, 0}, {3, 3, 4}},
        {"a cylinder",       add("IFCRIGHTCIRCULARCYLINDER(#%d,3.,0.5)", placement({1, 0, 0})),       0.75 * kPi, {0.5, -0.5, 0}, {1.5, 0.5, 3}},
        {"a cone",           add("IFCRIGHTCIRCULARCONE(#%d,3.,1.)", placement({1, 0, 0})),            kPi,   {0, -1, 0}, {2, 1, 3}},
        {"a ball",           add("IFCSPHERE(#%d,1.)", placement({1, 0, 0})),                          4 * kPi / 3, {0, -1, -1}, {2, 1, 1}},
        {"a ball in a tree", add("IFCCSGSOLID(#%d)", add("IFCSPHERE(#%d,1.)", placement({1, 0, 0}))), 4 * kPi / 3, {0, -1, -1}, {2, 1, 1}},
        {"a bend",           bend(1, 0.1),                                                            bendVolume, {-0.1, -0.1, 0}, {1, 0.1, 1.1}},
        {"a mirrored bend",  addMappedItem(bend(1, 0.1), formatted("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,#%d,#%d,$,#%d)", axes[0], axes[1], origin, down)),
                                                                                                      bendVolume, {-0.1, -0.1, -1.1}, {1, 0.1, 0}},
        {"a stretched bend", addMappedItem(bend(1, 0.1), formatted("IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#%d,2.,$,1.,3.)", origin)),
                                                                                                      bendVolume * 6, {-0.2, -0.1, 0}, {2, 0.1, 3.3}},
        {"bends in parts",   add("IFCREVOLVEDAREASOLID(#%d,#%d,#%d,90.)", parts, placement({}), add("IFCAXIS1PLACEMENT(#%d,#%d)", point({-1, 0, 0}), axes[1])),
                                                                                                      3 * kPi, {-1, -0.5, -5.5}, {4.5, 0.5, 0}, 2},
        {"on the ground",    sweepAroundCorner(rail, ground),                                         0.14,  {0, -0.05, -0.1}, {3.05, 4, 0.1}},
        {"on a wall",        sweepAroundCorner(rail, wallSurface),                                    0.14,  {0, -0.1, -0.05}, {3.1, 4, 0.05}},
        {"a mirrored rail",  addMappedItem(sweepAroundCorner(rail, ground), formatted("IFCCARTESIANTRANSFORMATIONOPERATOR3D(#%d,#%d,#%d,$,#%d)", left, axes[1], origin, axes[2])),
                                                                                                      0.14,  {-3.05, -0.05, -0.1}, {0, 4, 0.1}},
        {"a stretched rail", addMappedItem(sweepAroundCorner(rail, ground), formatted("IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#%d,2.,$,1.,3.)", origin)),
                                                                                                      0.84,  {0, -0.05, -0.3}, {6.1, 4, 0.3}},
        {"along a line",     add("IFCSURFACECURVESWEPTAREASOLID(#%d,#%d,#%d,1.,2.,#%d)", rail, placement({0, 0, 5}), line, ground),
                                                                                                      0.04,  {-0.05, 2, 4.9}, {0.05, 4, 5.1}},
        {"twice around",     add("IFCSURFACECURVESWEPTAREASOLID(#%d,#%d,#%d,0.,720.,#%d)", rail, placement({}), add("IFCCIRCLE(#%d,2.)", placement({})), ground),
                                                                                                      0.08 * kPi, {-2.05, -2.05, -0.1}, {2.05, 2.05, 0.1}},
    };
    // clang-format on
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GGroup group;
        EXPECT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.group = &group}), 0);
        const Measured shape = measure(group);
        EXPECT_EQ(shape.solids, c.solids);
        EXPECT_NEAR(shape.volume, c.volume, 1e-6 + 1e-4 * c.volume);
        EXPECT_TRUE(vecAlmostEqual(shape.box.min, c.min, 1e-5)) << ::testing::PrintToString(shape.box.min);
        EXPECT_TRUE(vecAlmostEqual(shape.box.max, c.max, 1e-5)) << ::testing::PrintToString(shape.box.max);
    }
}

// Cuts can be recorded with their solid, or applied to it at once.
TEST_F(Solids, AreCutByPlanesAndSolids) {
    const int wall = extrude(rectangle(4, 0.2), 3), block = extrude(rectangle(2, 1, 2, 0), 1),
              roofNormal = direction({0.6, 0, 0.8});
    const auto plane = [&](double z) { return add("IFCPLANE(#%d)", placement({0, 0, z})); };
    const auto combine = [&](const char* operation, int first, int second) {
        return add("IFCBOOLEANRESULT(.%s.,#%d,#%d)", operation, first, second);
    };
    const int above = add("IFCHALFSPACESOLID(#%d,.F.)", plane(1)), below = add("IFCHALFSPACESOLID(#%d,.T.)", plane(1));
    const int roof = add("IFCHALFSPACESOLID(#%d,.F.)",
                         add("IFCPLANE(#%d)", add("IFCAXIS2PLACEMENT3D(#%d,#%d,$)", point({0, 0, 1}), roofNormal)));
    const int notch = add("IFCPOLYGONALBOUNDEDHALFSPACE(#%d,.F.,#%d,#%d)", plane(2), placement({0.5, 0, 7}),
                          polyline({{-0.5, -1, 0}, {0.5, -1, 0}, {0.5, 1, 0}, {-0.5, 1, 0}, {-0.5, -1, 0}}));
    const int end =
        add("IFCPOLYGONALBOUNDEDHALFSPACE(#%d,.F.,#%d,#%d)",
            add("IFCPLANE(#%d)", add("IFCAXIS2PLACEMENT3D(#%d,#%d,$)", point({1, 0, 0}), direction({1, 0, 0}))),
            placement({0, 0, 7}), polyline({{-9, -1, 0}, {9, -1, 0}, {9, 0, 0}, {-9, 0, 0}, {-9, -1, 0}}));
    // Apart from a rounding error, the plane goes through two corners of the boundary.
    const int bevel = add(
        "IFCPOLYGONALBOUNDEDHALFSPACE(#%d,.F.,#%d,#%d)",
        add("IFCPLANE(#%d)", add("IFCAXIS2PLACEMENT3D(#%d,#%d,$)", point({1.9 - 1e-14, 0, 0}), direction({1, 1, 0}))),
        placement({1.9, 0, 0}), polyline({{-9, -9, 0}, {9, -9, 0}, {9, 9, 0}, {-9, 9, 0}, {-9, -9, 0}}));
    const int emptyProfile = add("IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#%d,(#%d))",
                                 polyline({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 0, 0}}),
                                 polyline({{-1, -1, 0}, {2, -1, 0}, {2, 2, 0}, {-1, 2, 0}, {-1, -1, 0}}));
    int slitWall = wall;
    for (int i = 0; i < 300; ++i)
        slitWall = combine("DIFFERENCE", slitWall, extrude(rectangle(0.005, 1, 0.01 * i - 1.5, 0), 5));
    struct Case {
        const char* name;
        int item;
        double volume;
        XYZ min, max;
    };
    const Case cases[] = {
        {"300 slits", slitWall, 1.5, {-2, -0.1, 0}, {2, 0.1, 3}},
        {"above a plane", combine("DIFFERENCE", wall, above), 0.8, {-2, -0.1, 0}, {2, 0.1, 1}},
        {"below it", combine("DIFFERENCE", wall, below), 1.6, {-2, -0.1, 1}, {2, 0.1, 3}},
        {"a plane far away",
         combine("DIFFERENCE", wall, add("IFCHALFSPACESOLID(#%d,.F.)", plane(500))),
         2.4,
         {-2, -0.1, 0},
         {2, 0.1, 3}},
        {"under a roof", combine("DIFFERENCE", wall, roof), 5. / 6, {-2, -0.1, 0}, {4. / 3, 0.1, 2.5}},
        {"a notch", combine("DIFFERENCE", wall, notch), 2.2, {-2, -0.1, 0}, {2, 0.1, 3}},
        {"an end, half as thick", combine("DIFFERENCE", wall, end), 2.1, {-2, -0.1, 0}, {2, 0.1, 3}},
        {"a bevelled end", combine("DIFFERENCE", wall, bevel), 2.34, {-2, -0.1, 0}, {2, 0.1, 3}},
        {"a solid", combine("DIFFERENCE", wall, block), 2.2, {-2, -0.1, 0}, {2, 0.1, 3}},
        {"twice", combine("difference", combine("DIFFERENCE", wall, block), above), 0.6, {-2, -0.1, 0}, {1, 0.1, 1}},
        {"a solid, and one without a volume",
         combine("DIFFERENCE", combine("DIFFERENCE", wall, block), extrude(emptyProfile, 1)),
         2.2,
         {-2, -0.1, 0},
         {2, 0.1, 3}},
        {"common", combine("INTERSECTION", wall, block), 0.2, {1, -0.1, 0}, {2, 0.1, 1}},
        {"nothing, and then the rest",
         combine("UNION", combine("INTERSECTION", combine("DIFFERENCE", wall, wall), wall), block),
         2,
         {1, -0.5, 0},
         {3, 0.5, 1}},
        {"both", combine("UNION", wall, block), 4.2, {-2, -0.5, 0}, {3, 0.5, 3}},
    };
    open();
    for (const Case& c : cases) {
        for (const bool isRecorded : {false, true}) {
            SCOPED_TRACE(std::string(c.name) + (isRecorded ? ", recorded" : ", applied"));
            GGroup group;
            IFCImportManyExtrusionData records;
            EXPECT_EQ(processIFCRepresentationItem(entity(c.item), session(),
                                                   {.group = &group, .record = isRecorded ? &records : nullptr}),
                      0);
            for (const IFCImportExtrusionData& record : records.getAllExtrusions()) {
                auto solid = std::make_unique<Geometry>();
                EXPECT_EQ(record.makeSolid(*solid), 0);
                group.attachSubNode(std::move(solid));
            }
            const Measured shape = measure(group);
            EXPECT_NEAR(shape.volume, c.volume, 1e-6);
            EXPECT_TRUE(vecAlmostEqual(shape.box.min, c.min, 1e-5)) << ::testing::PrintToString(shape.box.min);
            EXPECT_TRUE(vecAlmostEqual(shape.box.max, c.max, 1e-5)) << ::testing::PrintToString(shape.box.max);
        }
    }
}

// The origin of surveyed coordinates is often hundreds of kilometres away.
TEST_F(Solids, AreCutTheSameFarFromTheOrigin) {
    const int block = extrude(rectangle(0.8, 0.7), 2, {0, 0, 1}, frame({0.3, -0.3, -0.1}, {0, 1, 0}, {1, 2, 3}));
    const int cut = add("IFCBOOLEANRESULT(.DIFFERENCE.,#%d,#%d)", bend(2, 0.3), block);
    open();
    double volumes[2];
    const Trf placements[] = {{},
                              Trf::concatTrf(Trf::translation({400018, 280000, 0}), Trf::rotation({0, 0, 1}, 0.08))};
    for (const int i : {0, 1}) {
        IFCImportTrfScope scope(session());
        scope.pushTrf(placements[i]);
        GGroup group;
        ASSERT_EQ(processIFCRepresentationItem(entity(cut), session(), {.group = &group}), 0);
        volumes[i] = measure(group).volume;
    }
    EXPECT_GT(volumes[0], 0.5);
    EXPECT_NEAR(volumes[1], volumes[0], 1e-4);
}

TEST_F(Solids, HaveTheUnitOfTheFile) {
    const int solid = extrude(rectangle(4000, 200), 3000);
    open();
    session().setLengthScale(kFeetPerMetre / 1000);
    GGroup group;
    ASSERT_EQ(processIFCRepresentationItem(entity(solid), session(), {.group = &group}), 0);
    EXPECT_NEAR(measure(group).volume, 2.4, 1e-9);
}

TEST_F(Solids, AreRefusedIfInvalid) {
    const int corner = polyline({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}});
    struct Case {
        const char* name;
        int item;
        Err err;
    };
    const Case cases[] = {
        {"no depth", extrude(rectangle(1, 1), 0), kEmptyShape},
        {"endless", extrude(rectangle(1, 1), 1e300), kNotImported},
        {"no direction", extrude(rectangle(1, 1), 1, {}), kNotImported},
        {"along its outline", extrude(rectangle(1, 1), 1, {1, 0, 0}), kDegenerateCurve},
        {"nothing but holes",
         extrude(add("IFCARBITRARYPROFILEDEFWITHVOIDS(.AREA.,$,#%d,(#%d))",
                     polyline({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 0, 0}}),
                     polyline({{-1, -1, 0}, {2, -1, 0}, {2, 2, 0}, {-1, 2, 0}, {-1, -1, 0}})),
                 1),
         kEmptyShape},
        {"no parts", extrude(add("IFCCOMPOSITEPROFILEDEF(.AREA.,$,(),$)"), 1), kEmptyShape},
        {"an open outline", extrude(add("IFCARBITRARYOPENPROFILEDEF(.CURVE.,$,#%d)", corner), 1), kOpenProfile},
        {"a ball without size", add("IFCSPHERE(#%d,0.)", placement({})), kEmptyShape},
        {"a pyramid", add("IFCRECTANGULARPYRAMID(#%d,1.,1.,1.)", placement({})), kUnsupported},
        {"nothing", add("IFCEXTRUDEDAREASOLID($,$,$,$)"), kNotImported},
        {"an empty bend", add("IFCREVOLVEDAREASOLID($,$,$,$)"), kNotImported},
        {"an empty sweep", add("IFCSURFACECURVESWEPTAREASOLID($,$,$,0.,1.,$)"), kNotImported},
        {"cut from itself", add("IFCBOOLEANRESULT(.DIFFERENCE.,#%d,#%d)", last + 1, last + 1), kUnsupported},
        {"nothing in common",
         add("IFCBOOLEANRESULT(.INTERSECTION.,#%d,#%d)", extrude(rectangle(1, 1), 1),
             add("IFCHALFSPACESOLID(#%d,.F.)", add("IFCPLANE(#%d)", placement({0, 0, 5})))),
         kEmptyShape},
    };
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GGroup group;
        EXPECT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.group = &group}), c.err);
        EXPECT_EQ(group.numSubNodes(), 0);
    }
}

// --- records ---------------------------------------------------------------------------------------------------------

TEST_F(Solids, AreRecordedIfTheRulesAllowIt) {
    const int leaning = extrude(rectangle(4, 0.2), 5, {0, 0.6, 0.8}), thin = extrude(rectangle(1, 1), 0.001);
    const int withOpenProfile =
        extrude(add("IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#%d)",
                    add("IFCTRIMMEDCURVE(#%d,(IFCPARAMETERVALUE(0.)),(IFCPARAMETERVALUE(180.)),.T.,.PARAMETER.)",
                        add("IFCCIRCLE(#%d,1.)", placement({})))),
                3);
    struct Case {
        const char* name;
        int item;
        ExtrusionRules rules;
        Err err;
        std::size_t records;
    };
    const Case cases[] = {
        {"leaning", leaning, {}, 0, 1},
        {"leaning, not allowed", leaning, {.obliqueAllowed = false}, kRecordRefused, 0},
        {"thin", thin, {}, kRecordRefused, 0},
        {"open", withOpenProfile, {}, kOpenProfile, 0},
    };
    open();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        IFCImportManyExtrusionData record(c.rules);
        EXPECT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.record = &record}), c.err);
        ASSERT_EQ(record.getAllExtrusions().size(), c.records);
        if (c.records) EXPECT_EQ(record.getSingleSolid()->getInstNum(), c.item);
    }
    // Solids that the record refuses become graphics.
    GGroup group;
    IFCImportManyExtrusionData record;
    for (const int item : {leaning, thin})
        EXPECT_EQ(processIFCRepresentationItem(entity(item), session(), {.group = &group, .record = &record}), 0);
    EXPECT_TRUE(record.getSingleSolid());
    EXPECT_EQ(group.numSubNodes(), 1);
}

TEST_F(Solids, AreKeptBesideAnInvalidOne) {
    const int bad = extrude(rectangle(0, 0), 1), good = extrude(rectangle(1, 1), 1);
    const int map =
        add("IFCREPRESENTATIONMAP(#%d,#%d)", placement({}), add("IFCSHAPEREPRESENTATION($,$,$,(#%d,#%d))", bad, good));
    const int both =
        add("IFCMAPPEDITEM(#%d,#%d)", map, add("IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#%d,$,$)", point({})));
    open();
    GGroup group;
    IFCImportManyExtrusionData record, incompleteRecord;
    EXPECT_EQ(processIFCRepresentationItem(entity(both), session(), {.group = &group, .record = &record}), 0);
    ASSERT_TRUE(record.getSingleSolid());
    EXPECT_EQ(record.getSingleSolid()->getInstNum(), good);
    // If only the record is wanted, one invalid solid is enough to refuse the body: half a wall would be wrong.
    EXPECT_NE(processIFCRepresentationItem(entity(both), session(), {.record = &incompleteRecord}), 0);
}

TEST_F(Solids, BecomeSolidsOfFamilies) {
    struct Case {
        const char* name;
        int item;
        double volume;
        Err err;
    };
    const Case cases[] = {
        {"upright", extrude(rectangle(4, 0.2), 3), 2.4, 0},
        {"downwards", extrude(rectangle(4, 0.2), 3, {0, 0, -1}), 2.4, 0},
        {"round",
         extrude(add("IFCCIRCLEPROFILEDEF(.AREA.,$,#%d,1.)",
                     add("IFCAXIS2PLACEMENT2D(#%d,$)", add("IFCCARTESIANPOINT((0.,0.))"))),
                 1),
         kPi, 0},
        {"with a hole", extrude(hollowRectangle(4, 2, 0.5), 3), 15, 0},
        {"leaning", extrude(rectangle(4, 0.2), 5, {0, 0.6, 0.8}), 3.2, 0},
        {"leaning, hollow", extrude(hollowRectangle(4, 2, 0.5), 5, {0, 0.6, 0.8}), 0, kUnsupported},
        {"holes anywhere", extrude(rectangleWithMisplacedHoles(), 3), 0, kSketchCrosses},
    };
    open();
    const std::unique_ptr<ADocument> document = createNewProject();
    const Family& family = createEmptyFamilyOfCategoryInDocument(*document, OST_GenericModel, "Box");
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GGroup drawn;
        IFCImportManyExtrusionData record;
        ASSERT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.record = &record}), 0);
        ASSERT_TRUE(record.getSingleSolid());
        ASSERT_EQ(processIFCRepresentationItem(entity(c.item), session(), {.group = &drawn}), 0);
        const std::size_t countBefore = family.getContents().size();
        GenSweep* solid = nullptr;
        IFCDimData dimensionData;
        ASSERT_EQ(createGenSweepFromExtrusionData(*document, family.getId(), record.getSingleSolid()->getBody(), {},
                                                  solid, &dimensionData),
                  c.err);
        EXPECT_EQ(family.getContents().size(), countBefore + (c.err ? 0 : 1));
        if (c.err) continue;
        ASSERT_TRUE(solid->getGeometry());
        EXPECT_NEAR(solid->getGeometry()->getVolume() * std::pow(0.3048, 3), c.volume, 1e-6);
        BBox actual, expected;
        solid->getGeometry()->computeBBoxes(actual);
        dynamic_cast<const Geometry&>(*drawn.getSubNode(0)).computeBBoxes(expected);
        EXPECT_TRUE(vecAlmostEqual(actual.min, expected.min, 1e-6) && vecAlmostEqual(actual.max, expected.max, 1e-6));
        EXPECT_NEAR(dimensionData.depth, actual.max.z - actual.min.z, 1e-6);
        EXPECT_NEAR(std::abs(vecDot(dimensionData.normal, dimensionData.xAxis)) + vecLength(dimensionData.xAxis), 1,
                    1e-9);
    }
}

// --- loose curves and points -----------------------------------------------------------------------------------------

using GeometricSets = StepGeometry;

TEST_F(GeometricSets, ProvideCurvesAndPoints) {
    const int set =
        add("IFCGEOMETRICSET((#%d,#%d,#%d,#%d))", polyline({{0, 0, 0}, {1, 0, 0}}),
            polyline({{1, 0, 0}, {1, 1, 0}, {0, 1, 0}}), point({7, 8, 9}), add("IFCPLANE(#%d)", placement({})));
    const int unreadable = add("IFCGEOMETRICSET((#%d))", add("IFCPLANE(#%d)", placement({})));
    open();
    GGroup group;
    EXPECT_EQ(processIFCRepresentationItem(entity(set), session(), {.group = &group}), 0);
    EXPECT_EQ(group.numSubNodes(), 3);
    IFCImportCurveData curves;
    EXPECT_EQ(processIFCRepresentationItem(entity(set), session(), {.record = &curves}), 0);
    EXPECT_EQ(curves.loop.numCurves(), 3);
    IFCImportSiteDataArr ground;
    EXPECT_NE(processIFCRepresentationItem(entity(unreadable), session(), {.record = &ground}), 0);
    EXPECT_EQ(processIFCRepresentationItem(entity(set), session(), {.record = &ground}), 0);
    ASSERT_EQ(ground.pieces.size(), 1u);
    EXPECT_EQ(ground.pieces[0].loops.size(), 2u);
    ASSERT_EQ(ground.pieces[0].points.size(), 1u);
    EXPECT_THAT(ground.pieces[0].points[0] * 0.3048, Near(XYZ(7, 8, 9)));
}

}    // namespace
