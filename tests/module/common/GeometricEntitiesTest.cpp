/*
 * Checks the creation of points, directions, placements and polylines in an open file. Coordinates
 * are rounded before they are written, and common entities such as the origin are made once per
 * file and then reused. Several tests therefore deal with the life of a shared entity: it must not
 * outlast a rollback, a deletion or the change to another file. The fixture keeps a transaction
 * open, which two tests commit early, and compares entities by their written records.
 */
#include "module/common/GeometricEntities.h"

#include "module/common/NamedAttributes.h"
#include "tests/module/common/Near.h"
#include "tests/module/toolkit/ConstructorTrial.h"

namespace {

using ::testing::ElementsAre;

class GeometricEntities : public OpenFile {
protected:
    // Returns "IFCDIRECTION((0.,0.,1.))", for example, or "-" for an empty handle.
    static std::string show(const IFCAnyHandle& entity) { return entity.hasValue() ? recordOf(entity) : "-"; }

    // Starts once the base class has opened the file and ends before the base class lets go of it,
    // because members of a derived class are destroyed first.
    IFCTransaction transaction{*file};
};

// 2D points, the origin, and directions of length 1 along an axis are shared.
TEST_F(GeometricEntities, RoundCoordinatesAndShareEntities) {
    const double tiny = 1e-10;
    // clang-format off
    struct Case { std::vector<double> numbers; const char* written; bool isSharedAsPoint, isSharedAsDirection; };
    // Rounding comes before the decision to share: 1 + 1e-10 becomes 1 and so gives a shared
    // direction, while 1 + 1e-8 stays as it is. (0.6, 0.8, 0) has length 1 but follows no axis, so
    // it isn't shared. (0, -1) is shared both as a 2D point and as a direction.
    const Case cases[] = {
        {{0, 0, 0},                                 "((0.,0.,0.))",           true,  false},
        {{tiny, -tiny, 0},                          "((0.,0.,0.))",           true,  false},
        {{0, 0},                                    "((0.,0.))",              true,  false},
        {{1 + tiny, 0, -tiny},                      "((1.,0.,0.))",           false, true},
        {{0, -1},                                   "((0.,-1.))",             true,  true},
        {{0, 0, 2},                                 "((0.,0.,2.))",           false, false},
        {{0.6, 0.8, 0},                             "((0.6,0.8,0.))",         false, false},
        {{1, 1, 0},                                 "((1.,1.,0.))",           false, false},
        {{2.2599999999999993, 0.30000000000000004}, "((2.26,0.3))",           true,  false},
        {{1 + 1e-8, 0, 0.25},                       "((1.00000001,0.,0.25))", false, false},
        {{0, 0, 0, 0},                              "((0.,0.,0.,0.))",        false, false},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.written);
        const IFCAnyHandle point = createSnappedCartesianPoint(*file, c.numbers);
        const IFCAnyHandle direction = createSnappedDirection(*file, c.numbers);
        EXPECT_EQ(show(point), std::string("IFCCARTESIANPOINT") + c.written);
        EXPECT_EQ(show(direction), std::string("IFCDIRECTION") + c.written);
        // Handles are equal only if they refer to the same entity; two points with equal
        // coordinates are still different if they aren't shared.
        EXPECT_EQ(point == createSnappedCartesianPoint(*file, c.numbers), c.isSharedAsPoint);
        EXPECT_EQ(direction == createSnappedDirection(*file, c.numbers), c.isSharedAsDirection);
    }
}

// A transaction is needed even for a shared entity that exists already.
TEST_F(GeometricEntities, NeedATransaction) {
    // Creates the shared origin, so that the refused call below would only have to return it.
    file->createCartesianPoint(XYZ());
    transaction.commit();
    EXPECT_REFUSED(file->createCartesianPoint(XYZ()), InvalidOperationException,
                   "A transaction is required for this operation.");
}

TEST_F(GeometricEntities, AreRecreatedAfterDeletion) {
    IFCAnyHandle rolledBackPlacement;
    {
        // Goes out of scope without a commit, so the placement and the origin created in it are
        // rolled back. A later placement must not pick up that origin.
        IFCTransaction abandoned(*file);
        rolledBackPlacement = file->createAxis2Placement3D();
    }
    const IFCAnyHandle placement = file->createAxis2Placement3D();
    EXPECT_EQ(show(getLocation(placement)), "IFCCARTESIANPOINT((0.,0.,0.))");

    // Deletes the shared origin itself; the next placement has to notice and create another.
    getLocation(placement).Delete();
    EXPECT_EQ(show(getLocation(file->createAxis2Placement3D())), "IFCCARTESIANPOINT((0.,0.,0.))");

    transaction.commit();
    const OwnerReturn<IFCFileOwner> nextFile = IFCFileOwner::create(ifc2x3());
    const IFCTransaction nextTransaction(*nextFile);
    // The origin of the first file must not be used in the second, so shared entities are kept
    // apart by file.
    EXPECT_EQ(show(getLocation(nextFile->createAxis2Placement3D())), "IFCCARTESIANPOINT((0.,0.,0.))");
}

TEST_F(GeometricEntities, ShareEntitiesOfTheCaller) {
    // A point made from a plain vector isn't shared by itself. It becomes the shared origin only
    // when it is passed to getOrSetGlobalOriginHandle, and from then on other calls return it.
    const IFCAnyHandle origin = file->createCartesianPoint(std::vector<double>{0, 0, 0});
    EXPECT_NE(getOrSetGlobalOriginHandle(*file, 3), origin);
    EXPECT_EQ(getOrSetGlobalOriginHandle(*file, 3, origin), origin);
    EXPECT_EQ(file->createCartesianPoint(XYZ()), origin);
    EXPECT_EQ(show(getOrSetGlobalOriginHandle(*file, 2)), "IFCCARTESIANPOINT((0.,0.))");

    const IFCAnyHandle down = file->createDirection({0, 0, -1});
    // Axes count from 0, so 2 is z, and false selects its negative direction.
    EXPECT_EQ(getOrSetGlobal3DDirectionHandle(*file, 2, false, down), down);
    EXPECT_EQ(createDirection3D(*file, {0, 0, -1}), down);
    EXPECT_EQ(show(getOrSetGlobal2DDirectionHandle(*file, 1, true)), "IFCDIRECTION((0.,1.))");

    DiagnosticRecorder recorder;
    // The numbers are just out of range: 4 coordinates, axis 3 in space and axis 2 in the plane.
    // Each call gives an empty handle and one warning.
    EXPECT_EQ(show(getOrSetGlobalOriginHandle(*file, 4)), "-");
    EXPECT_EQ(show(getOrSetGlobal3DDirectionHandle(*file, 3, true)), "-");
    EXPECT_EQ(show(getOrSetGlobal2DDirectionHandle(*file, 2, true)), "-");
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("IFC: invalid global origin size.", "IFC: invalid global direction.",
                            "IFC: invalid global 2d direction."));
}

TEST_F(GeometricEntities, OmitDefaultAxesOfPlacements) {
    const XYZ origin(1, 2, 3), up(0, 0, 1), east(1, 0, 0), north(0, 1, 0), south(0, -1, 0), none;
    const XYZ almostEast(std::cos(4e-5), std::sin(4e-5), 0);    // 4 mm at the end of a wall of 100 m
    struct Case {
        const char* name;
        const XYZ *origin, *z, *x;
        const char *axis, *refDirection;
        std::size_t warnings = 0;
    };
    // A null pointer leaves out the argument. The axes are written as a pair or not at all:
    // "lying" has the usual x axis but still writes it, because z differs. With one axis missing,
    // parallel axes or an axis without length, both are omitted with a warning. For the tiny angle
    // the cosine is 8e-10 short of 1 and is rounded to 1, but the sine must survive.
    const Case cases[] = {
        {"nothing", nullptr, nullptr, nullptr, "-", "-"},
        {"usual axes", &origin, &up, &east, "-", "-"},
        {"turned", &origin, &up, &north, "IFCDIRECTION((0.,0.,1.))", "IFCDIRECTION((0.,1.,0.))"},
        {"lying", &origin, &north, &east, "IFCDIRECTION((0.,1.,0.))", "IFCDIRECTION((1.,0.,0.))"},
        {"turned by a tiny angle", &origin, &up, &almostEast, "IFCDIRECTION((0.,0.,1.))",
         "IFCDIRECTION((1.,3.999999999E-5,0.))"},
        {"one axis", &origin, &north, nullptr, "-", "-", 1},
        {"opposite", &origin, &north, &south, "-", "-", 1},
        {"no length", &origin, &north, &none, "-", "-", 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        DiagnosticRecorder recorder;
        const IFCAnyHandle placement = createAxisFromVecs(*file, c.origin, c.z, c.x);
        // Without an origin the placement lies at zero.
        EXPECT_EQ(getCartesianPointXYZ(getLocation(placement)), c.origin ? *c.origin : XYZ());
        EXPECT_EQ(show(placement.get("Axis")), c.axis);
        EXPECT_EQ(show(placement.get("RefDirection")), c.refDirection);
        EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), c.warnings);
    }
    // The x axis points north and z stays up, so only x differs from the default.
    const Trf turned(north, {-1, 0, 0}, up, origin);
    EXPECT_EQ(show(file->createAxis2Placement3D(turned).get("RefDirection")), "IFCDIRECTION((0.,1.,0.))");
}

TEST_F(GeometricEntities, ReturnTheirCoordinates) {
    EXPECT_EQ(getCartesianPointXYZ(createCartesianPoint2D(*file, {4, 5})), XYZ(4, 5, 0));
    // Directions keep their length; they aren't scaled to 1.
    EXPECT_EQ(getDirectionXYZ(createDirection3D(*file, {4, 5, 6})), XYZ(4, 5, 6));
    EXPECT_EQ(getCartesianPointXYZ(file->createInstance("IfcCartesianPoint")), XYZ());
}

TEST_F(GeometricEntities, IncludeOpenAndClosedPolylines) {
    const std::vector<UV> corners = {{0, 0}, {4, 0}, {4, 3}};
    const auto points = [](const IFCAnyHandle& line) { return AttributeGetter<IFCHandles>{"Points"}(line); };
    EXPECT_EQ(points(createPolyline2D(*file, corners, PolylineEnds::Open)).size(), 3u);
    const IFCHandles closed = points(createPolyline2D(*file, corners, PolylineEnds::Closed));
    ASSERT_EQ(closed.size(), 4u);
    // The closing point is the same entity as the first, not a copy: 3 corners give 4 points, but
    // only 3 entities.
    EXPECT_EQ(closed.front(), closed.back());
    // A single corner makes no line, so the handle is empty.
    EXPECT_EQ(show(createPolyline2D(*file, {{1, 1}}, PolylineEnds::Closed)), "-");
}

}    // namespace
