#include "host/document/display/GGroup.h"
#include "host/document/model/Transaction.h"
#include "host/elements/terrain/GeoLocation.h"
#include "host/elements/terrain/SiteSurface.h"
#include "host/geometry/solids/GPolyMesh.h"

TEST(SiteSurface, KeepsTheHeightsOfItsPoints) {
    ADocument document;
    // A pyramid of 10 x 10 x 3 with a flat square taken out at the foot.
    const std::vector<XYZ> plot = {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}}, house = {{1, 1, 0.6}, {2, 1, 0.6}, {2, 2, 0.6}, {1, 2, 0.6}};
    SiteSurface& site = document.add(std::make_unique<SiteSurface>(std::vector<XYZ>{{5, 5, 3}, {0, 0, 99}}, std::vector{plot, house}));
    ASSERT_EQ(site.makeConsistent(), 0);
    BBox box;
    ASSERT_EQ(site.getGRep()->getBBox(box), 0);
    const auto* mesh = dynamic_cast<const GPolyMesh*>(site.getGRep()->getSubNode(0));
    double area = 0, highest = 0;
    for (const Triangle& t : mesh->getFacetedTopology().triangles) {
        const XYZ &a = mesh->getFacetedTopology().points[t[0]], &b = mesh->getFacetedTopology().points[t[1]], &c = mesh->getFacetedTopology().points[t[2]];
        area += vecCross(b - a, c - a).z / 2;
        highest = std::max({highest, a.z, b.z, c.z});
    }
    EXPECT_NEAR(area, 99, 1e-6);
    EXPECT_DOUBLE_EQ(highest, 3);    // the point at the corner of the plot has the plot's height

    site.setPoints({{0, 0, 0}, {1, 1, 1}}, {});
    EXPECT_NE(site.makeConsistent(), 0);
}

TEST(GeoLocation, LeadsBackToTheSite) {
    ADocument document;
    EXPECT_FALSE(GeoLocation::getActiveLocation(document));
    GeoLocation& location = GeoLocation::getActiveLocationForWrite(document);
    EXPECT_EQ(&GeoLocation::getActiveLocationForWrite(document), &location);
    Trf trf = Trf::rotation({0, 0, 1}, kPi / 2);
    trf.origin = {0, 0, -100};
    ASSERT_EQ(location.setTrf(trf), 0);
    EXPECT_TRUE(vecAlmostEqual(location.fromInternalTrf().point(trf.point({1, 2, 3})), {1, 2, 3}));
    EXPECT_NE(location.setTrf({{1, 0, 0}, {0, 1, 0}, {0, 0, 0}, {}}), 0);
    EXPECT_EQ(location.getTrf(), trf);
}
