#include "host/document/model/Transaction.h"
#include "host/elements/components/References.h"

TEST(ConnectorElem, LinksWithOneOfItsOwnDomain) {
    ADocument document;
    const auto add = [&](ConnectorDomainType domain) { return document.add(std::make_unique<ConnectorElem>(domain, 0, Trf())).getId(); };
    const auto linkOf = [&](ElementId id) { return document.getElementAs<ConnectorElem>(id)->getLinkedId(); };
    const ElementId a = add(ConnectorDomainType::Piping), b = add(ConnectorDomainType::Piping), c = add(ConnectorDomainType::Piping),
                    duct = add(ConnectorDomainType::Hvac), none = add(ConnectorDomainType::None);
    ASSERT_EQ(ConnectorElem::linkConnectors(document, a, b), 0);
    for (const auto& [first, second] : {std::pair(a, duct), {a, a}, {a, ElementId()}, {none, none}})
        EXPECT_NE(ConnectorElem::linkConnectors(document, first, second), 0);
    EXPECT_EQ(linkOf(a), b);
    ASSERT_EQ(ConnectorElem::linkConnectors(document, c, a), 0);
    EXPECT_EQ(linkOf(a), c);
    EXPECT_EQ(linkOf(b), ElementId());
}
