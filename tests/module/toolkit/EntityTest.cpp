// Types of entities, and finding and deleting entities.
#include "sdai/schema/Schema.h"
#include "tests/SourceTree.h"
#include "tests/module/toolkit/IFC2x3Model.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// UNKNOWN follows the last type, and the numbers start at 0, so its number is also the number of
// types.
constexpr int kTypeCount = static_cast<int>(IFCEntityType::UNKNOWN);

TEST(EntityTypes, AreThoseOfTheSchemaInAlphabeticalOrder) {
    sdai::SchemaDiagnostics diagnostics;
    const auto schema = sdai::loadSchema(inSourceTree("EDM/IFC2X3_TC1.exp"), diagnostics);
    // The map sorts the entities by their names in capitals, which is the order that the
    // enumeration has to follow.
    std::map<std::string, std::string> byUpperName;
    for (const sdai::Entity& entity : schema->entities()) byUpperName[entity.upperName] = entity.name;
    // Stops the test here, as a missing or surplus type would shift all numbers after it.
    ASSERT_EQ(byUpperName.size(), static_cast<std::size_t>(kTypeCount));
    int number = 0;
    for (const auto& [upper, name] : byUpperName)
        EXPECT_EQ(getIFCEntityName(IFCEntityType{number++}), "Ifc" + upper.substr(3));
}

// A type inserted in the middle would shift the numbers after it; these samples would show that.
TEST(EntityTypes, KeepTheirNumbers) {
    EXPECT_EQ(static_cast<int>(IFCEntityType::IfcLocalPlacement), 299);
    EXPECT_EQ(static_cast<int>(IFCEntityType::IfcProduct), 385);
    EXPECT_EQ(static_cast<int>(IFCEntityType::IfcWall), 639);
    EXPECT_EQ(static_cast<int>(IFCEntityType::UNKNOWN), 653);
    EXPECT_STREQ(getIFCEntityName(IFCEntityType::IfcWall), "IfcWALL");
    // Numbers on either side of the valid range get a name too, instead of reading beyond the
    // table.
    for (const int number : {-1, 654, 1 << 30}) EXPECT_STREQ(getIFCEntityName(IFCEntityType{number}), "UNKNOWN");
}

class Entities : public IFC2x3Model {};

// isType and isSubTypeOf accept supertypes, while isTypeOf wants the exact type. Capitals don't
// matter in names, but an unknown name throws.
TEST_F(Entities, BelongToTheirTypeAndItsSupertypes) {
    const IFCAnyHandle wall = create("IfcWallStandardCase");
    EXPECT_TRUE(wall.isType(IFCEntityType::IfcWall));
    EXPECT_TRUE(wall.isType(IFCEntityType::IfcRoot));
    EXPECT_FALSE(wall.isType(IFCEntityType::IfcSlab));
    EXPECT_TRUE(wall.isSubTypeOf("IfcWALL"));
    EXPECT_FALSE(wall.isTypeOf("IfcWALL"));
    EXPECT_TRUE(wall.isTypeOf(AString("IFCWALLSTANDARDCASE")));
    EXPECT_EQ(wall.getTypeName(), "IfcWallStandardCase");
    EXPECT_THROW(wall.isTypeOf("IfcNothing"), InvalidOperationException);

    EXPECT_FALSE(IFCAnyHandle().isType(IFCEntityType::IfcWall));
    EXPECT_FALSE(IFCAnyHandle().isTypeOf("IfcWall"));
    EXPECT_THROW(IFCAnyHandle().getTypeName(), InvalidOperationException);
    EXPECT_THAT(takeWarnings(), IsEmpty());
}

TEST_F(Entities, AreInvalidInAllHandlesOnceDeleted) {
    const IFCAnyHandle wall = create("IfcWall");
    IFCAnyHandle placement = create("IfcLocalPlacement");
    IFCAnyHandle copy = placement;
    wall.set("ObjectPlacement", placement);

    placement.Delete();
    EXPECT_FALSE(placement.hasValue());
    EXPECT_FALSE(wall.get("ObjectPlacement").hasValue());
    // The copy wasn't emptied by Delete(), but its entity is gone, so the check of the type fails.
    EXPECT_FALSE(copy.isValidType(IFCEntityType::IfcLocalPlacement));
    copy.Delete();
    EXPECT_FALSE(copy.hasValue());
    // By now the handle is empty, and deleting it again does nothing, without a warning.
    copy.Delete();
    EXPECT_THAT(takeWarnings(), IsEmpty());
}

TEST_F(Entities, AreOrderedAsTheyWereCreated) {
    const IFCAnyHandle first = create("IfcWall"), second = create("IfcWall");
    EXPECT_LT(first, second);
    // 2147483648 is 2^31, which would be negative as a signed 32-bit number and come first.
    EXPECT_LT(IFCAnyHandle(1), IFCAnyHandle(2147483648u));
    EXPECT_THAT((std::set<IFCAnyHandle>{second, first, second}), ElementsAre(first, second));
    EXPECT_EQ(first.stepId(), 1);
    EXPECT_EQ(second.stepId(), 2);
    EXPECT_EQ(IFCAnyHandle().stepId(), 0);
}

TEST_F(Entities, AreFoundByType) {
    const IFCAnyHandle slab = create("IfcSlab");
    const IFCAnyHandle standardWall = create("IfcWallStandardCase");
    const IFCAnyHandle wall = create("IfcWall");
    create("IfcLocalPlacement");

    std::vector<IFCAnyHandle> found = {slab};
    model.getEntityList(IFCEntityType::IfcWall, found, IFCSubtypes::Exclude);
    // The list is appended to, so the slab from before stays in front.
    EXPECT_THAT(found, ElementsAre(slab, wall));
    found.clear();
    model.getEntityList(IFCEntityType::IfcWall, found, IFCSubtypes::Include);
    // Entities of the type itself come before those of its subtypes, although the standard wall
    // was created first.
    EXPECT_THAT(found, ElementsAre(wall, standardWall));
    // The slab and both walls are products, the placement isn't. Without subtypes none is left,
    // because IfcProduct is abstract.
    EXPECT_EQ(model.getEntityCount(IFCEntityType::IfcProduct, IFCSubtypes::Include), 3);
    EXPECT_EQ(model.getEntityCount(IFCEntityType::IfcProduct, IFCSubtypes::Exclude), 0);

    model.getEntityList(IFCEntityType::UNKNOWN, found, IFCSubtypes::Include);
    EXPECT_THAT(takeWarnings(), IsEmpty());
    EXPECT_EQ(EDMModel().getEntityCount(IFCEntityType::IfcWall, IFCSubtypes::Include), 0);
    // A model that isn't set counts 0 entities and reports this with two warnings, whereas the
    // unknown type above gives none.
    EXPECT_THAT(takeWarnings(), testing::SizeIs(2));
}

}    // namespace
