/*
 * Checks how polygons become faces, bounded planes and closed shells in an open IFC file. The
 * tests write entities through createFaceFromPointLoops or the file's own methods, then read the
 * coordinates back from the handles and compare them with the input. Several also count the
 * entities in the file, to see that corners are shared and that a refused polygon leaves nothing
 * behind. Where an IFCPointHandleCache is passed, its tolerance decides which corners become one,
 * and it carries corners over from one face to the next, so the order of the calls matters.
 */
#include "module/export/geometry/Faces.h"

#include "IFCGeometryUtils.h"
#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"
#include "tests/module/common/Near.h"
#include "tests/module/toolkit/OpenFile.h"

namespace {

using ::testing::ElementsAre;
using Polygon = std::vector<XYZ>;

// Reads faces back as plain coordinates, so that the tests can compare them with the polygons they
// passed in.
class Faces : public OpenFile {
protected:
    static Polygon coordinatesOf(const IFCHandles& points) {
        Polygon coordinates;
        for (const IFCAnyHandle& point : points) coordinates.push_back(getCartesianPointXYZ(point));
        return coordinates;
    }

    // Returns the corners of each bound, outline first.
    static std::vector<Polygon> cornersOf(const IFCAnyHandle& face) {
        std::vector<Polygon> loops;
        for (const IFCAnyHandle& bound : IFCGeometryUtils::getFaceBounds(face)) {
            // Loops is still empty for the first bound only, so this demands one outer bound, at
            // the front, with holes after it.
            EXPECT_EQ(bound.isType(IFCEntityType::IfcFaceOuterBound), loops.empty());
            EXPECT_TRUE(IFCGeometryUtils::boundaryHasSameSense(bound));
            loops.push_back(coordinatesOf(IFCGeometryUtils::getBoundaryPolygon(bound)));
        }
        return loops;
    }

    // Built after the base class, whose file it needs, and destroyed before it.
    IFCTransaction transaction{*file};
};

// A square of 9 x 9 that runs anticlockwise seen from above, while the hole below runs clockwise.
const XYZ a(0, 0, 1), b(9, 0, 1), c(9, 9, 1), d(0, 9, 1);
const Polygon kHole = {{1, 1, 1}, {1, 2, 1}, {2, 2, 1}};

TEST_F(Faces, HaveTheCornersOfTheirPolygons) {
    struct Case {
        const char* name;
        Polygon outline;
        std::vector<Polygon> holes;
        std::vector<Polygon> expected;
    };
    // Repeated corners count once, also when the last one closes the loop. A loop with fewer than
    // three different corners is dropped if it is a hole, such as {a, b}, and prevents the whole
    // face if it is the outline.
    const Case cases[] = {
        {"triangle", {a, b, c}, {}, {{a, b, c}}},
        {"repeated corners", {a, a, b, b, b, c, a}, {}, {{a, b, c}}},
        {"hole", {a, b, c, d}, {kHole, {a, b}}, {{a, b, c, d}, kHole}},
        {"a line", {a, b, b}, {kHole}, {}},
        {"nothing", {}, {}, {}},
    };
    for (const Case& x : cases) {
        SCOPED_TRACE(x.name);
        // Corners are representation items as well, so the count would give away points written
        // for a face that is then refused.
        const int before = count(IFCEntityType::IfcRepresentationItem);
        const IFCAnyHandle face = createFaceFromPointLoops(*file, nullptr, x.outline, x.holes);
        EXPECT_EQ(cornersOf(face), x.expected);
        EXPECT_EQ(count(IFCEntityType::IfcRepresentationItem) == before, x.expected.empty())
            << "no corners without a face";
    }
}

TEST_F(Faces, ShareTheirCorners) {
    // The second face has its corner only 5e-4 away from c, within the tolerance of 1e-3, and
    // reuses that point as well as a. Only d is new, which makes 3 + 1 = 4 points.
    IFCPointHandleCache corners(1e-3);
    createFaceFromPointLoops(*file, &corners, {a, b, c});
    EXPECT_EQ(count(IFCEntityType::IfcCartesianPoint), 3);
    createFaceFromPointLoops(*file, &corners, {a, c + XYZ(5e-4, 0, 0), d});
    EXPECT_EQ(count(IFCEntityType::IfcCartesianPoint), 4);

    IFCAnyHandle sharedPoint = corners.find(a);
    EXPECT_TRUE(sharedPoint.hasValue());
    // The cache still has an entry for the deleted point. It must not hand that out, and the next
    // face has to get a new point in its place.
    sharedPoint.Delete();
    EXPECT_FALSE(corners.find(a).hasValue());
    EXPECT_EQ(cornersOf(createFaceFromPointLoops(*file, &corners, {a, b, c})), std::vector<Polygon>({{a, b, c}}));
}

TEST_F(Faces, MergeOnlyCloseCorners) {
    IFCPointHandleCache corners(1);
    // The points are 0.8 apart, closer than the tolerance of 1, yet they don't all merge in a
    // chain: what counts is the distance to a corner that was kept. The second point is merged
    // with the first, but the third is 1.6 away from it and stays.
    const Polygon dividedSquare = {{0, 0, 0},     {.8, 0, 0},   {1.6, 0, 0}, {1.6, .8, 0},
                                   {1.6, 1.6, 0}, {.8, 1.6, 0}, {0, 1.6, 0}, {0, .8, 0}};
    EXPECT_EQ(cornersOf(createFaceFromPointLoops(*file, &corners, dividedSquare)),
              std::vector<Polygon>({{dividedSquare[0], dividedSquare[2], dividedSquare[4], dividedSquare[6]}}));
    // The origin is in the cache from the square before. On their own, the first two corners would
    // be 1.4 apart and both stay; here only two different corners are left, too few for a face.
    const Polygon sliver = {{-.9, 0, 0}, {.5, 0, 0}, {0, 9, 0}};    // two corners are merged with the one at the origin
    EXPECT_FALSE(createFaceFromPointLoops(*file, &corners, sliver).hasValue());
}

// Two faces share a finely divided edge, and must merge its points in the same way.
TEST_F(Faces, StayConnectedAlongFinelyDividedEdges) {
    IFCPointHandleCache corners(1);
    Polygon above{{0, 9, 0}}, below{{0, -9, 0}};
    // The points are 0.3 apart, so the first face keeps about every fourth. The second face runs
    // along the edge from the other end and would choose different ones if it didn't find those of
    // the first in the cache.
    for (int i = 0; i < 40; ++i) above.push_back({i * .3, 0, 0});
    for (int i = 39; i >= 0; --i) below.push_back({i * .3, 0, 0});
    std::vector<Polygon> edges;
    for (const Polygon& outline : {above, below}) {
        edges.push_back(cornersOf(createFaceFromPointLoops(*file, &corners, outline)).at(0));
        // Drops the tip at y = 9 or -9, which the faces don't share.
        edges.back().erase(edges.back().begin());
    }
    std::ranges::reverse(edges[1]);
    EXPECT_EQ(edges[0], edges[1]);
}

// --- planes bounded by polygons --------------------------------------------------------------------------------------

TEST_F(Faces, BoundedPlanesUseTheirOwnCoordinates) {
    // A wall's face, whose outline runs along the y axis first.
    const XYZ p0(5, 1, 0), p1(5, 5, 0), p2(5, 5, 3), p3(5, 1, 3);
    const Polygon window = {{5, 2, 1}, {5, 2, 2}, {5, 3, 2}, {5, 3, 1}};
    // An outline may repeat its first corner at the end or not; the result is the same closed
    // polyline. The two inner loops without an area are left out.
    for (const Polygon& outline : {Polygon{p0, p1, p2, p3}, Polygon{p0, p1, p2, p3, p0}}) {
        const IFCAnyHandle plane = file->createCurveBoundedPlane(outline, {window, {p0, p1}, {p0, p1, p0}});
        const IFCAnyHandle position = plane.get("BasisSurface").get("Position");
        // The first corner becomes the origin, the first edge the x axis, and the outline's normal
        // the z axis. The plane's y axis is then the vertical, and p2 = (5, 5, 3) becomes (5 - 1,
        // 3) = (4, 3).
        EXPECT_EQ(getCartesianPointXYZ(getLocation(position)), p0);
        EXPECT_EQ(getDirectionXYZ(position.get("Axis")), XYZ(1, 0, 0));
        EXPECT_EQ(getDirectionXYZ(position.get("RefDirection")), XYZ(0, 1, 0));

        const auto corners = [](const IFCAnyHandle& polyline) {
            return coordinatesOf(AttributeGetter<IFCHandles>{"Points"}(polyline));
        };
        EXPECT_THAT(corners(plane.get("OuterBoundary")),
                    ElementsAre(XYZ(0, 0, 0), XYZ(4, 0, 0), XYZ(4, 3, 0), XYZ(0, 3, 0), XYZ(0, 0, 0)));
        const IFCHandleSet inner = AttributeGetter<IFCHandleSet>{"InnerBoundaries"}(plane);
        ASSERT_EQ(inner.size(), 1u);
        EXPECT_THAT(corners(*inner.begin()),
                    ElementsAre(XYZ(1, 1, 0), XYZ(1, 2, 0), XYZ(2, 2, 0), XYZ(2, 1, 0), XYZ(1, 1, 0)));
    }
}

TEST_F(Faces, BoundedPlanesNeedValidOutlines) {
    const int before = count(IFCEntityType::IfcRepresentationItem);
    // This is (18, 0, 1), on the line through a and b, so the last outline has three different
    // corners but no area.
    const XYZ beyondB = b * 2 - a;
    for (const Polygon& outline : std::vector<Polygon>{{}, {a, b}, {a, b, a}, {a, a, a, a}, {a, b, beyondB, a}})
        EXPECT_FALSE(file->createCurveBoundedPlane(outline, {}).hasValue());
    EXPECT_EQ(count(IFCEntityType::IfcRepresentationItem), before);
}

TEST_F(Faces, FormClosedShellsIfNoneIsMissingOrFlipped) {
    // The corners are indices into the points below. Without sameSense, the loop counts as if it
    // ran the other way round.
    struct Triangle {
        int corners[3];
        bool sameSense = true;
    };
    struct Case {
        const char* name;
        std::vector<Triangle> faces;
        bool isClosed;
    };
    // In a closed shell, each edge is used by two faces in opposite directions. {2, 3, 0} runs
    // from 2 to 3 like {1, 2, 3} does, which breaks this; read backwards it is the same as {2, 0,
    // 3} and fits again.
    const Case cases[] = {
        {"tetrahedron", {{{0, 2, 1}}, {{0, 1, 3}}, {{1, 2, 3}}, {{2, 0, 3}}}, true},
        {"without its foot", {{{0, 1, 3}}, {{1, 2, 3}}, {{2, 0, 3}}}, false},
        {"a side inside out", {{{0, 2, 1}}, {{0, 1, 3}}, {{1, 2, 3}}, {{2, 3, 0}}}, false},
        {"a loop against its face", {{{0, 2, 1}}, {{0, 1, 3}}, {{1, 2, 3}}, {{2, 3, 0}, false}}, true},
    };
    for (const Case& x : cases) {
        SCOPED_TRACE(x.name);
        // The faces of a case use the same four handles, so that they have their edges in common.
        const std::vector<IFCAnyHandle> points{createCartesianPoint3D(*file, a), createCartesianPoint3D(*file, b),
                                               createCartesianPoint3D(*file, c),
                                               createCartesianPoint3D(*file, {0, 0, 9})};
        std::set<IFCAnyHandle> faces;
        for (const Triangle& face : x.faces) {
            const IFCAnyHandle loop =
                file->createPolyLoop({points[face.corners[0]], points[face.corners[1]], points[face.corners[2]]});
            faces.insert(file->createFace({file->createFaceOuterBound(loop, EDMBoolean(face.sameSense))}));
        }
        EXPECT_EQ(IFCGeometryUtils::isClosedShell(faces), x.isClosed);
    }
}

}    // namespace
