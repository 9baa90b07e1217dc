// Entities, types and inverse attributes as callers of the toolkit look them up.
#include "tests/sdai/calls/TestDatabase.h"

namespace sdai {
namespace {

// The schema calls itself Garden, but the tests also look it up as Trial, the name it is defined
// under. Its explicit attributes are Label, Holds and Tall in that order, which the lookup by
// position relies on. Tree is two levels below Thing.
constexpr const char* kGardenSchema = R"(SCHEMA Garden;
TYPE Height = REAL; END_TYPE;
ENTITY Thing; Label : STRING; INVERSE HeldBy : SET OF Pot FOR Holds; END_ENTITY;
ENTITY Pot SUBTYPE OF (Thing); Holds : LIST OF Thing; END_ENTITY;
ENTITY Plant SUBTYPE OF (Thing); END_ENTITY;
ENTITY Tree SUBTYPE OF (Plant); Tall : Height; END_ENTITY;
END_SCHEMA;)";

class Dictionary : public testing::TestDatabase {
protected:
    Dictionary() : TestDatabase(kGardenSchema) {}

    // Returns "nothing" if the id has no readable name. The text is copied first because the block
    // must be freed here to keep the count of unreleased blocks level.
    static std::string name(SdaiInstance entry) {
        char* text = nullptr;
        if (!sdaiGetAttrBN(entry, "Name", sdaiSTRING, &text)) return "nothing";
        const std::string copy = text;
        edmiFree(text);
        return copy;
    }

    // Returns the name of the entry that the attribute refers to.
    static std::string targetName(SdaiInstance entry, const char* attribute) {
        // If the attribute can't be read, name is not called, so a caller that gets "nothing" can
        // still query the code of the failed read.
        SdaiInstance found = 0;
        return sdaiGetAttrBN(entry, attribute, sdaiINSTANCE, &found) ? name(found) : "nothing";
    }
};

TEST_F(Dictionary, ReturnsAnEntityAndItsSubtypesAtEveryDepth) {
    const SdaiInstance thing = sdaiGetEntity(model, "THING");
    EXPECT_EQ(name(thing), "Thing");

    int count = 0;
    SdaiInstance* subtypes = nullptr;
    // The array of subtypes belongs to the caller. The count is taken just before the call and
    // must be the same again after edmiFree; the strings read in between are freed by name.
    const int before = testing::unreleasedBlocks();
    edmiGetSubtypes(thing, 0x400, &count, &subtypes);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    ASSERT_EQ(count, 3);
    // Tree is a subtype of Plant, not directly of Thing, so three entries show that the search
    // goes below the first level.
    EXPECT_EQ(name(subtypes[0]) + name(subtypes[1]) + name(subtypes[2]), "PotPlantTree");
    EXPECT_EQ(subtypes[2], sdaiGetEntity(model, "Tree"));
    edmiFree(subtypes);
    EXPECT_EQ(testing::unreleasedBlocks(), before);

    EXPECT_EQ(targetName(sdaiGetEntity(model, "Tree"), "supertype"), "Plant");
    // An entity without a supertype reports an unset value. That differs from asking for an
    // attribute that the entry doesn't have, which gives sdaiNoSuchAttribute, as "domain" of an
    // inverse attribute does below.
    EXPECT_EQ(targetName(thing, "supertype"), "nothing");
    EXPECT_EQ(sdaiErrorQuery(), sdaiValueUnset);
}

TEST_F(Dictionary, ReturnsTheTypeOfAnInstance) {
    const SdaiInstance tree = sdaiCreateInstanceBN(model, "tree");
    EXPECT_EQ(sdaiGetInstanceType(tree), sdaiGetEntity(model, "Tree"));
    // The tree is the only instance made, so the id after it is unused.
    EXPECT_EQ(sdaiGetInstanceType(tree + 1), 0u);
    EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchInstance);
}

TEST_F(Dictionary, ListsInverseAttributesWithTheAttributesTheyInvert) {
    // The name of the dictionary model is built from Trial, not from the name inside the schema
    // text.
    const SdaiModel dictionary = edmiGetModelBN("DictionaryRepository", "TRIAL_DICTIONARY_DATA");
    SdaiInstance found[4];
    ASSERT_EQ(edmiFindInstancesBN(dictionary, "inverse_attribute", "", found, 4, 0), 1);
    EXPECT_EQ(name(found[0]), "HeldBy");
    EXPECT_EQ(targetName(found[0], "parent_entity"), "Thing");
    EXPECT_EQ(targetName(found[0], "inverted_attr"), "Holds");
    EXPECT_EQ(targetName(found[0], "domain"), "nothing");
    EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchAttribute);

    // The call returns as many entries as there is room for, beginning at the given position.
    ASSERT_EQ(edmiFindInstancesBN(dictionary, "explicit_attribute", nullptr, found, 2, 1), 2);
    // Position 1 skips Label, so room for two gives Holds and Tall. Position 7 lies past the three
    // entries and returns 0 without an error.
    EXPECT_EQ(name(found[0]) + name(found[1]), "HoldsTall");
    EXPECT_EQ(targetName(found[0], "parent_entity"), "Pot");
    EXPECT_EQ(edmiFindInstancesBN(dictionary, "explicit_attribute", nullptr, found, 4, 7), 0);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
}

TEST_F(Dictionary, RefusesUnknownNames) {
    EXPECT_EQ(name(edmiGetDefinedTypeBN("Trial", "HEIGHT")), "Height");
    // The schema's own name works too, in any case and with a suffix such as _TC1 or a version,
    // and must lead to the same id.
    for (const char* schema : {"garden", "GARDEN_TC1", "garden 1.2"})
        EXPECT_EQ(edmiGetDefinedTypeBN(schema, "Height"), edmiGetDefinedTypeBN("Trial", "Height")) << schema;

    const SdaiInstance height = edmiGetDefinedTypeBN("Trial", "Height");
    struct Case {
        const char* name;
        // Calls that return a count convert it to SdaiInstance, so that one loop can expect 0 from
        // all of them.
        std::function<SdaiInstance()> call;
        int code;
    };
    const Case cases[] = {
        {"unknown entity", [&] { return sdaiGetEntity(model, "Wall"); }, sdaiNoSuchType},
        {"type as entity", [&] { return sdaiGetEntity(model, "Height"); }, sdaiNoSuchType},
        {"no name", [&] { return sdaiGetEntity(model, nullptr); }, sdaiNoSuchType},
        {"unknown model", [&] { return sdaiGetEntity(model + 1000, "Tree"); }, kNotOpen},
        {"unknown type", [&] { return edmiGetDefinedTypeBN("Trial", "Width"); }, sdaiNoSuchType},
        {"unknown schema", [&] { return edmiGetDefinedTypeBN("Kitchen", "Height"); }, kNoSuchSchema},
        {"no schema", [&] { return edmiGetDefinedTypeBN(nullptr, "Height"); }, kNoSuchSchema},
        {"subtypes of a type",
         [&] {
             // n has to start at 0, since the refused call may leave it alone and the loop checks
             // the value returned.
             int n = 0;
             edmiGetSubtypes(height, 0x400, &n, nullptr);
             return SdaiInstance(n);
         },
         sdaiNoSuchType},
        {"model of instances",
         [&] { return SdaiInstance(edmiFindInstancesBN(model, "inverse_attribute", "", nullptr, 0, 0)); }, kNotOpen},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(c.call(), 0u);
        EXPECT_EQ(sdaiErrorQuery(), c.code);
    }
}

TEST_F(Dictionary, InvalidatesItsIdsWhenTheDatabaseIsClosed) {
    // The id is kept across closing. The same schema is then defined again, and its Tree must get
    // another id, so that an old id finds nothing instead of some new entry.
    const SdaiInstance oldTree = sdaiGetEntity(model, "Tree");
    edmiCloseDatabase("test");
    EXPECT_EQ(edmiGetDefinedTypeBN("Trial", "Height"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);

    edmiOpenDatabase(folder.c_str(), "test", "test");
    define(kGardenSchema, "Trial");
    // The fixture's own model belonged to the closed database, so a new one is needed for the
    // lookup.
    const SdaiModel newModel = makeModel("data", "Trial");
    EXPECT_NE(sdaiGetEntity(newModel, "Tree"), oldTree);
    EXPECT_EQ(name(oldTree), "nothing");
}

}    // namespace
}    // namespace sdai
