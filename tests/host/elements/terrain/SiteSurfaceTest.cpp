/*
 * Builds site surfaces from points, outlines and given triangles, and measures the resulting mesh:
 * its area in plan, its highest point and the volume below it. The expected numbers come from
 * shapes that are simple enough to work out by hand. Where a test starts from a survey, it calls
 * setTriangles() before setPoints(), so that the new points have to be fitted into an existing
 * triangulation. The last test sets the transform of a location and checks its inverse.
 */
#include <gmock/gmock.h>

#include "host/document/display/GGroup.h"
#include "host/document/model/Transaction.h"
#include "host/elements/terrain/GeoLocation.h"
#include "host/elements/terrain/SiteSurface.h"
#include "host/geometry/solids/GPolyMesh.h"

// Half the z of the cross product is a triangle's signed area in plan. Vertical triangles add
// nothing, and those that face down subtract, so a fold in the mesh does not inflate the sum.
static double measureAreaInPlan(const SiteSurface& site) {
    double area = 0;
    const FacetedTopology& ground = dynamic_cast<const GPolyMesh*>(site.getGRep()->getSubNode(0))->getFacetedTopology();
    for (const Triangle& t : ground.triangles)
        area += vecCross(ground.points[t[1]] - ground.points[t[0]], ground.points[t[2]] - ground.points[t[0]]).z / 2;
    return area;
}

TEST(SiteSurface, CoversItsOutlineExceptForHoles) {
    ADocument document;
    // A pyramid of 10 x 10 x 3, with a square hole near its foot.
    const std::vector<XYZ> plot = {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}},
                           house = {{1, 1, 0.6}, {2, 1, 0.6}, {2, 2, 0.6}, {1, 2, 0.6}};
    // {5, 5, 3} is the peak. {0, 0, 99} has the same place in plan as a corner of the plot, whose
    // height of 0 must win. The hole is at 0.6 because the slope reaches 3 * 1 / 5 one unit from
    // the foot.
    SiteSurface& site =
        document.add(std::make_unique<SiteSurface>(std::vector<XYZ>{{5, 5, 3}, {0, 0, 99}}, std::vector{plot, house}));
    ASSERT_EQ(site.makeConsistent(), 0);
    BBox box;
    ASSERT_EQ(site.getGRep()->getBBox(box), 0);
    const auto* mesh = dynamic_cast<const GPolyMesh*>(site.getGRep()->getSubNode(0));
    double area = 0, highest = 0;
    for (const Triangle& t : mesh->getFacetedTopology().triangles) {
        const XYZ &a = mesh->getFacetedTopology().points[t[0]], &b = mesh->getFacetedTopology().points[t[1]],
                  &c = mesh->getFacetedTopology().points[t[2]];
        area += vecCross(b - a, c - a).z / 2;
        highest = std::max({highest, a.z, b.z, c.z});
    }
    EXPECT_NEAR(area, 99, 1e-6);
    EXPECT_DOUBLE_EQ(highest, 3);    // the point at the corner of the plot has the plot's height

    // Two points without an outline span no triangle, so there is no surface to make.
    site.setPoints({{0, 0, 0}, {1, 1, 1}}, {});
    EXPECT_NE(site.makeConsistent(), 0);
}

// A retaining wall of 10 x 3 between two terraces of 10 x 5.
TEST(SiteSurface, KeepsAWallThatWasSurveyedWhenPointsAreAdded) {
    const std::vector<XYZ> survey = {{0, 0, 0}, {10, 0, 0}, {10, 5, 0},  {0, 5, 0},
                                     {0, 5, 3}, {10, 5, 3}, {10, 10, 3}, {0, 10, 3}};
    // `volume` is measured above z = 0.
    const struct {
        const char* name;
        XYZ addedPoint;
        // Without the added point, the area is 100 and the volume 50 * 3 = 150. Lifting one corner
        // of a triangle by h adds its area * h / 3. The point at {5, 7.5} halves the diagonal
        // between two triangles of 25 each, so it lifts 50 in plan by 3 and adds 50.
        double area, volume;
    } cases[] = {
        {"on the lower terrace", {2, 2, 1.5}, 100, 150 + 25 * 1.5 / 3},
        {"on an edge between triangles", {5, 7.5, 6}, 100, 150 + 50 * 3 / 3.},
        {"at a corner", {0, 10, 6}, 100, 150 + 25 * 3 / 3.},
        {"beside the upper terrace", {5, 12, 3}, 110, 150 + 10 * 3},
        {"on the upper edge of the wall", {5, 5, 3}, 100, 150},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ADocument document;
        SiteSurface& site = document.add(std::make_unique<SiteSurface>(survey));
        // The third and fourth triangles are the wall. They are vertical, because points 2 and 3
        // have the same x and y as 5 and 4.
        site.setTriangles({{0, 1, 2}, {0, 2, 3}, {3, 2, 5}, {3, 5, 4}, {4, 5, 6}, {4, 6, 7}});
        std::vector<XYZ> points = survey;
        // The new point goes last, so that the indices in the triangles still refer to the same
        // points.
        points.push_back(c.addedPoint);
        site.setPoints(points, {});
        ASSERT_EQ(site.makeConsistent(), 0);
        const FacetedTopology& ground =
            dynamic_cast<const GPolyMesh*>(site.getGRep()->getSubNode(0))->getFacetedTopology();
        double area = 0, volume = 0;
        for (const Triangle& t : ground.triangles) {
            const XYZ &p = ground.points[t[0]], &q = ground.points[t[1]], &r = ground.points[t[2]];
            const double triangleArea = vecCross(q - p, r - p).z / 2;
            // The volume under a sloping triangle is its area in plan times the mean height of its
            // corners. The triangles of the wall contribute zero.
            area += triangleArea, volume += triangleArea * (p.z + q.z + r.z) / 3;
        }
        EXPECT_NEAR(area, c.area, 1e-9);
        EXPECT_NEAR(volume, c.volume, 1e-9);
    }
}

// A survey of 10 x 10 around a house of 2 x 2. The ground may extend beyond the edge of the survey, because no user has
// drawn this edge.
TEST(SiteSurface, ExtendsToPointsOutsideASurvey) {
    const std::vector<XYZ> plot = {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}},
                           house = {{4, 4, 0}, {6, 4, 0}, {6, 6, 0}, {4, 6, 0}};
    // The indices run through the outlines in order: 0 to 3 are the plot, 4 to 7 the house. No
    // triangle covers the house, so the area is 100 - 4 = 96.
    const std::vector<Triangle> triangles = {{0, 1, 5}, {0, 5, 4}, {1, 2, 6}, {1, 6, 5},
                                             {2, 3, 7}, {2, 7, 6}, {3, 0, 4}, {3, 4, 7}};
    const struct {
        XYZ addedPoint;
        // The first point adds a triangle on the plot's right edge, 10 * 5 / 2 = 25. The second is
        // inside the house and must not close the hole. The third is on the ground and only
        // divides it.
        double area;
    } cases[] = {{{15, 5, 0}, 96 + 25}, {{5, 5, 0}, 96}, {{2, 5, 0}, 96}};
    for (const auto& [addedPoint, area] : cases) {
        SCOPED_TRACE(addedPoint.x);
        ADocument document;
        SiteSurface& site = document.add(std::make_unique<SiteSurface>(std::vector<XYZ>(), std::vector{plot, house}));
        site.setTriangles(triangles);
        site.setPoints({addedPoint}, {plot, house});
        EXPECT_NEAR(measureAreaInPlan(site), area, 1e-9);
    }
}

TEST(GeoLocation, ReturnsTheInverseOfItsTransform) {
    ADocument document;
    EXPECT_FALSE(GeoLocation::getActiveLocation(document));
    GeoLocation& location = GeoLocation::getActiveLocationForWrite(document);
    EXPECT_EQ(&GeoLocation::getActiveLocationForWrite(document), &location);
    // A quarter turn and a shift of 100 downwards take {1, 2, 3} to {-2, 1, -97}, so an inverse
    // that ignored either part would be noticed.
    Trf trf = Trf::rotation({0, 0, 1}, kPi / 2);
    trf.origin = {0, 0, -100};
    ASSERT_EQ(location.setTrf(trf), 0);
    EXPECT_TRUE(vecAlmostEqual(location.fromInternalTrf().point(trf.point({1, 2, 3})), {1, 2, 3}));
    // A transform with a zero axis has no inverse. It must be refused, and the previous one must
    // stay in place.
    EXPECT_NE(location.setTrf({{1, 0, 0}, {0, 1, 0}, {0, 0, 0}, {}}), 0);
    EXPECT_EQ(location.getTrf(), trf);
}
