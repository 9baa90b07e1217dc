#include <gmock/gmock.h>

#include "host/document/model/Transaction.h"
#include "host/elements/components/References.h"
#include "tests/host/elements/components/ComponentHeaders.h"

TEST(ConnectorElem, LinksOnlyWithinItsDomain) {
    ADocument document;
    const auto add = [&](ConnectorDomainType domain) {
        return document.add(std::make_unique<ConnectorElem>(domain, 0, Trf())).getId();
    };
    const auto linkOf = [&](ElementId id) { return document.getElementAs<ConnectorElem>(id)->getLinkedId(); };
    const ElementId a = add(ConnectorDomainType::Piping), b = add(ConnectorDomainType::Piping),
                    c = add(ConnectorDomainType::Piping), duct = add(ConnectorDomainType::Hvac),
                    withoutDomain = add(ConnectorDomainType::None);
    ASSERT_EQ(ConnectorElem::linkConnectors(document, a, b), 0);
    for (const auto& [first, second] : {std::pair(a, duct), {a, a}, {a, ElementId()}, {withoutDomain, withoutDomain}})
        EXPECT_NE(ConnectorElem::linkConnectors(document, first, second), 0);
    EXPECT_EQ(linkOf(a), b);
    ASSERT_EQ(ConnectorElem::linkConnectors(document, c, a), 0);
    EXPECT_EQ(linkOf(a), c);
    EXPECT_EQ(linkOf(b), ElementId());
}

TEST(ConnectorElem, IsPlacedAtTheCentreOfAFace) {
    ADocument document;
    const TableFamily table(document);
    for (const Face& face : table.top.getGeometry()->faces()) {    // a box of 4 x 2 x 0.5 at a height of 3
        const XYZ outwards = face.getOutwardNormal();
        ElementId connectorId;
        ASSERT_EQ(createConnectorElemForIFC(document, {table.top.getId(), face.getId()}, {}, ConnectorDomainType::Hvac,
                                            2, 0, connectorId),
                  0);
        const Trf& placement = document.getElementAs<ConnectorElem>(connectorId)->getPlacement();
        EXPECT_TRUE(vecAlmostEqual(placement.z, outwards));
        EXPECT_NEAR(placement.determinant(), 1, 1e-12);
        EXPECT_TRUE(
            vecAlmostEqual(placement.origin, XYZ(2, 1, 3.25) + XYZ(2 * outwards.x, outwards.y, 0.25 * outwards.z)));
    }
    ElementId unusedId;
    EXPECT_NE(
        createConnectorElemForIFC(document, {table.top.getId(), 4711}, {}, ConnectorDomainType::Hvac, 2, 0, unusedId),
        0);
}
