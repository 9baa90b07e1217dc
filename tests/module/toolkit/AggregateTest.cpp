#include "IFCAggregate.h"
#include "IFCHandleOrValue.h"
#include "IFCLabel.h"
#include "IFCValue.h"
#include "tests/module/toolkit/IFC2x3Model.h"
#include "tests/sdai/calls/TestDatabase.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Aggregates : public IFC2x3Model {
protected:
    template <class T>
    static std::vector<T> read(const IFCAnyHandle& entity, const IFCName& attribute) {
        std::vector<T> elements;
        entity.get(attribute, elements);
        return elements;
    }
};

TEST_F(Aggregates, ListsKeepOrderAndRepetitions) {
    const IFCAnyHandle first = create("IfcCartesianPoint");
    const IFCAnyHandle second = create("IfcCartesianPoint");
    const IFCAnyHandle line = create("IfcPolyline");
    const IFCAnyHandle person = create("IfcPerson");
    const IFCAnyHandle site = create("IfcSite");

    line.set("Points", std::vector<IFCAnyHandle>{second, first, second});
    EXPECT_THAT(read<IFCAnyHandle>(line, "Points"), ElementsAre(second, first, second));
    std::set<IFCAnyHandle> distinctPoints;
    line.get("Points", distinctPoints);
    EXPECT_THAT(distinctPoints, ElementsAre(first, second));

    first.setAttribute("Coordinates", std::vector<double>{1.5, -2.0, 0.0});
    EXPECT_THAT(read<double>(first, "Coordinates"), ElementsAre(1.5, -2.0, 0.0));
    site.set("RefLatitude", std::vector<int>{48, 8, 30});
    EXPECT_THAT(read<int>(site, "RefLatitude"), ElementsAre(48, 8, 30));
    person.set("MiddleNames", std::vector<AString>{"Zoë", "", "墙"});
    EXPECT_THAT(read<AString>(person, "MiddleNames"), ElementsAre("Zoë", "", "墙"));
    person.set("PrefixTitles", std::vector<IFCLabel>{"Dr.", "Prof."});
    EXPECT_THAT(read<AString>(person, "PrefixTitles"), ElementsAre("Dr.", "Prof."));
    EXPECT_THAT(takeWarnings(), IsEmpty());
}

TEST_F(Aggregates, EmptyListsAreWrittenOnRequestOnly) {
    const IFCAnyHandle line = create("IfcPolyline");
    EXPECT_FALSE(line.set("Points", std::vector<IFCAnyHandle>()).hasValue());
    EXPECT_FALSE(line.getAttribute("Points")->getHasValue());
    EXPECT_EQ(line.set("Points", std::set<IFCAnyHandle>(), IFCEmptyList::Write).size(), 0);
    EXPECT_EQ(line.getAttribute("Points")->asAggregate()->size(), 0);
    EXPECT_THAT(read<IFCAnyHandle>(create("IfcPolyline"), "Points"), IsEmpty());
    EXPECT_THAT(takeWarnings(), IsEmpty());
}

TEST_F(Aggregates, ElementsWithoutValueAreLeftOut) {
    const IFCAnyHandle line = create("IfcPolyline");
    const IFCAnyHandle point = create("IfcCartesianPoint");
    line.set("Points", std::vector<IFCAnyHandle>{{}, point, {}});
    EXPECT_THAT(read<IFCAnyHandle>(line, "Points"), ElementsAre(point));
    EXPECT_THAT(takeWarnings(), ElementsAre("IFC: invalid handle in EDM set.", "IFC: invalid handle in EDM set."));

    const IFCAnyHandle type = create("IfcWallType");    // its property sets may be unset, but not an empty set
    type.set("HasPropertySets", std::set<IFCAnyHandle>{IFCAnyHandle()});
    EXPECT_FALSE(type.getAttribute("HasPropertySets")->getHasValue());
    EXPECT_THAT(takeWarnings(), ElementsAre("IFC: invalid handle in EDM set."));
}

// Exporters may hold entities that were rolled back. A list with such an entity is refused, and the attribute stays as
// it was.
TEST_F(Aggregates, AreReplacedWholeOrNotAtAll) {
    const IFCAnyHandle containment = create("IfcRelContainedInSpatialStructure");
    const IFCAnyHandle wall = create("IfcWall");
    const IFCAnyHandle slab = create("IfcSlab");
    IFCAnyHandle deleted = create("IfcDoor");
    const std::vector<IFCAnyHandle> listWithDeleted{wall, deleted, slab};
    deleted.Delete();
    containment.set("RelatedElements", std::vector<IFCAnyHandle>{wall, slab});
    const auto expectWallAndSlab = [&] {
        EXPECT_THAT(read<IFCAnyHandle>(containment, "RelatedElements"), ElementsAre(wall, slab));
        EXPECT_THAT(read<IFCAnyHandle>(slab, "ContainedInStructure"), ElementsAre(containment));
    };
    expectWallAndSlab();
    EXPECT_THROW(containment.set("RelatedElements", listWithDeleted), InvalidOperationException);
    expectWallAndSlab();
    EXPECT_THROW(containment.setAttribute("RelatedElements", listWithDeleted), InvalidOperationException);
    expectWallAndSlab();

    const IFCAnyHandle line = create("IfcPolyline");
    const IFCAnyHandle properties = create("IfcRelDefinesByProperties");
    line.set("Points", std::vector<IFCAnyHandle>{create("IfcCartesianPoint")});
    containment.set("RelatedElements", *line.getAttribute("Points"));
    expectWallAndSlab();
    properties.set("RelatedObjects", *containment.getAttribute("RelatedElements"));
    EXPECT_THAT(read<IFCAnyHandle>(properties, "RelatedObjects"), ElementsAre(wall, slab));

    containment.unsetAttribute("RelatedElements");
    EXPECT_THROW(containment.setAttribute("RelatedElements", listWithDeleted), InvalidOperationException);
    EXPECT_FALSE(containment.getAttribute("RelatedElements")->getHasValue());
}

TEST_F(Aggregates, AreNotWrittenToUnknownAttributes) {
    const IFCAnyHandle line = create("IfcPolyline");
    const char* const kNoSuchAttribute = "IFC: EDM Toolkit Error: The entity has no attribute of that name.";
    const char* const kConstructorFailed = "IFC: EDM: error in IFCAggregate constructor";
    EXPECT_FALSE(line.set("Polygon", std::vector<IFCAnyHandle>{line}).hasValue());
    EXPECT_THAT(takeWarnings(), ElementsAre(kNoSuchAttribute, kConstructorFailed));
    EXPECT_FALSE(line.set("Polygon", std::set<IFCAnyHandle>{line}).hasValue());
    EXPECT_THAT(takeWarnings(),
                ElementsAre(kNoSuchAttribute, kConstructorFailed, "IFC: EDM; error in set (Set<IFCAnyHandle>)"));
}

TEST_F(Aggregates, SelectsHoldEntitiesAndValues) {
    const IFCAnyHandle arc = create("IfcTrimmedCurve");
    const IFCAnyHandle point = create("IfcCartesianPoint");
    IFCAggregate trims = arc.createAggregate("Trim1");
    trims.add(IFCHandleOrValue(point));
    trims.add(IFCHandleOrValue(IFCValue::createAsParameterValue(0.25)));
    trims.add(IFCHandleOrValue());

    const std::vector<IFCHandleOrValue> readTrims = read<IFCHandleOrValue>(arc, "Trim1");
    ASSERT_EQ(readTrims.size(), 2u);
    EXPECT_EQ(readTrims[0].getHandle(), point);
    EXPECT_FALSE(readTrims[1].getHandle().hasValue());
    EXPECT_EQ(readTrims[1].getValue().getEDMVal()->asDouble(), 0.25);
    EXPECT_EQ(readTrims[1].getValue().getEDMVal()->getSimpleType(), "IfcParameterValue");

    // A reused IFCHandleOrValue must not keep its previous entity.
    const IFCAnyHandle hatching = create("IfcFillAreaStyleHatching");
    hatching.set("StartOfNextHatchLine", IFCHandleOrValue(IFCValue::createAsPositiveLengthMeasure(0.1)));
    IFCHandleOrValue reused(point);
    hatching.get("StartOfNextHatchLine", reused);
    EXPECT_FALSE(reused.getHandle().hasValue());
    EXPECT_EQ(reused.getValue().getEDMVal()->asDouble(), 0.1);
    reused = IFCHandleOrValue(point);
    EXPECT_FALSE(reused.getValue().hasValue());
    reused = IFCHandleOrValue();
    EXPECT_FALSE(reused.hasValue());
}

TEST_F(Aggregates, GetIfExistIgnoresUnknownAttributes) {
    const IFCAnyHandle point = create("IfcCartesianPoint");
    std::set<IFCAnyHandle> none;
    point.getIfExist("IsDefinedBy", none);
    EXPECT_THAT(takeWarnings(), IsEmpty());
    point.get("IsDefinedBy", none);
    EXPECT_THAT(takeWarnings(), ElementsAre("IFC: EDM Toolkit Error: The entity has no attribute of that name."));
    EXPECT_THAT(none, IsEmpty());
}

TEST_F(Aggregates, CopiesOfIteratorsShareTheirPosition) {
    const IFCAnyHandle site = create("IfcSite");
    const IFCAggregate latitude = site.set("RefLatitude", std::vector<int>{48, 8});
    {
        const OwnerReturn<IFCAggregateIterator> i = latitude.getIFCAggregateIterator();
        IFCAggregateIterator copy = *i;
        const std::unique_ptr<IFCAggregateIterator> clone(copy.__cloneForAPIOnly());
        EXPECT_TRUE(i->moveNext());
        EXPECT_EQ(copy.getCurrent().asInteger(), 48);
        EXPECT_TRUE(clone->moveNext());
        EXPECT_EQ(i->getCurrent().asInteger(), 8);
        EXPECT_FALSE(i->moveNext());
        EXPECT_FALSE(i->moveNext());
        copy.reset();
        EXPECT_TRUE(i->moveNext());
        EXPECT_EQ(sdai::testing::countOpenIterators(), 1);
    }
    EXPECT_EQ(sdai::testing::countOpenIterators(), 0);
    EXPECT_THAT(takeWarnings(), IsEmpty());
}

TEST_F(Aggregates, InverseAggregatesAreReadOnly) {
    const OwnerReturn<IFCAggregate> inverse =
        EDMSelect(IFCInverseAggregate(std::set<std::uint32_t>{30, 7, 2147483648u})).asAggregate();
    EXPECT_EQ(inverse->size(), 3);
    EXPECT_EQ(inverse->getEDMSelect(0).asInstance().id(), 7u);
    EXPECT_EQ(inverse->get(2).id(), 2147483648u);
    EXPECT_EQ(EDMSelect(*inverse).asAggregate()->size(), 3);
    EXPECT_FALSE(inverse->get(3).hasValue());

    const OwnerReturn<IFCAggregateIterator> i = inverse->getIFCAggregateIterator();
    EXPECT_FALSE(i->getCurrent().getHasValue());
    for (int round = 0; round < 2; ++round, i->reset()) {
        for (const std::uint32_t id : {7u, 30u, 2147483648u}) {
            ASSERT_TRUE(i->moveNext());
            EXPECT_EQ(i->getCurrent().asInstance().id(), id);
        }
        EXPECT_FALSE(i->moveNext());
        EXPECT_FALSE(i->moveNext());
        EXPECT_FALSE(i->getCurrent().getHasValue());
    }
    EXPECT_THROW(inverse->add(5), InvalidOperationException);
    EXPECT_THROW(inverse->addAggregate(), InvalidOperationException);
    EXPECT_THROW(inverse->Delete(), InvalidOperationException);
    EXPECT_THROW(IFCAggregate().add(5), InvalidOperationException);
    EXPECT_EQ(inverse->size(), 3);
}

// IFC2x3 has no explicit attributes with arrays, lists of booleans or lists of lists. This schema has one of each.
class AggregatesOfOtherSchemas : public sdai::testing::TestDatabase {
protected:
    AggregatesOfOtherSchemas()
        : TestDatabase(R"(
        SCHEMA Trial;
          ENTITY Sheet;
            Numbers : ARRAY [1:3] OF INTEGER;
            Flags   : LIST OF BOOLEAN;
            Rows    : LIST OF LIST OF REAL;
          END_ENTITY;
        END_SCHEMA;)") {}
};

TEST_F(AggregatesOfOtherSchemas, AreFilledAndRead) {
    const IFCAnyHandle sheet(sdaiCreateInstanceBN(model, "Sheet"));

    IFCAggregate numbers = sheet.createAggregate("Numbers");
    for (const int number : {10, 20, 30}) numbers.add(number);
    EXPECT_THROW(numbers.add(40), InvalidOperationException);
    EXPECT_EQ(numbers.getEDMSelect(0).asInteger(), 10);
    std::vector<int> readNumbers;
    sheet.get("Numbers", readNumbers);
    EXPECT_THAT(readNumbers, ElementsAre(10, 20, 30));

    sheet.setAttribute("Flags", std::vector<bool>{true, false});
    const OwnerReturn<IFCAggregate> flags = sheet.getAttribute("Flags")->asAggregate();
    EXPECT_TRUE(flags->getEDMSelect(0).asBoolean());
    EXPECT_FALSE(flags->getEDMSelect(1).asBoolean());

    IFCAggregate rows = sheet.createAggregate("Rows");
    rows.addAggregate().add(1.5);
    rows.addAggregate();
    EXPECT_EQ(rows.size(), 2);
    EXPECT_EQ(rows.getEDMSelect(0).asAggregate()->getEDMSelect(0).asDouble(), 1.5);
    EXPECT_EQ(rows.getEDMSelect(1).asAggregate()->size(), 0);
}

}    // namespace
