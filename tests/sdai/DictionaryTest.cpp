// Entities, types and inverse attributes as callers of the toolkit look them up.
#include "tests/sdai/TestDatabase.h"

#include "sdai/Database.h"

namespace sdai {
namespace {

constexpr const char* kGarden = R"(SCHEMA Garden;
TYPE Height = REAL; END_TYPE;
ENTITY Thing; Label : STRING; INVERSE HeldBy : SET OF Pot FOR Holds; END_ENTITY;
ENTITY Pot SUBTYPE OF (Thing); Holds : LIST OF Thing; END_ENTITY;
ENTITY Plant SUBTYPE OF (Thing); END_ENTITY;
ENTITY Tree SUBTYPE OF (Plant); Tall : Height; END_ENTITY;
END_SCHEMA;)";

class Dictionary : public testing::TestDatabase {
protected:
    Dictionary() : TestDatabase(kGarden) {}

    // An entry's attribute: the text, or the name of the entry that it refers to.
    static std::string read(SdaiInstance id, const char* attribute) {
        const DefinedSchema* schema = Database::open()->findSchemaOfEntry(id);
        tSdaiSelect found;
        if (!schema) return "no entry";
        if (const int code = schema->read(*schema->find(id), attribute, found)) return edmiGetErrorText(code);
        return found.kind == sdaiSTRING ? found.value.text : read(found.value.id, "Name");
    }
};

TEST_F(Dictionary, GivesAnEntityAndItsSubtypesAtEveryDepth) {
    const SdaiInstance thing = sdaiGetEntity(model, "THING");
    EXPECT_EQ(read(thing, "Name"), "Thing");

    int count = 0;
    SdaiInstance* subtypes = nullptr;
    const int before = testing::liveTexts();
    edmiGetSubtypes(thing, 0x400, &count, &subtypes);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    ASSERT_EQ(count, 3);
    EXPECT_EQ(read(subtypes[0], "Name") + read(subtypes[1], "Name") + read(subtypes[2], "Name"), "PotPlantTree");
    EXPECT_EQ(subtypes[2], sdaiGetEntity(model, "Tree"));
    edmiFree(subtypes);
    EXPECT_EQ(testing::liveTexts(), before);
}

TEST_F(Dictionary, TellsTheTypeOfAnInstance) {
    const Model* data = Database::open()->findModel(model);
    const std::uint32_t tree = const_cast<Model*>(data)->create(data->schema().findEntity("tree"));
    EXPECT_EQ(sdaiGetInstanceType(tree), sdaiGetEntity(model, "Tree"));
    EXPECT_EQ(sdaiGetInstanceType(tree + 1), 0u);
    EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchInstance);
}

TEST_F(Dictionary, ListsInverseAttributesWithWhatTheyInvert) {
    const SdaiModel dictionary = edmiGetModelBN("DictionaryRepository", "TRIAL_DICTIONARY_DATA");
    SdaiInstance found[4];
    ASSERT_EQ(edmiFindInstancesBN(dictionary, "inverse_attribute", "", found, 4, 0), 1);
    EXPECT_EQ(read(found[0], "name"), "HeldBy");
    EXPECT_EQ(read(found[0], "parent_entity"), "Thing");
    EXPECT_EQ(read(found[0], "inverted_attr"), "Holds");
    EXPECT_EQ(read(found[0], "domain"), edmiGetErrorText(sdaiNoSuchAttribute));

    // No more than there is room for, and from where the caller left off.
    ASSERT_EQ(edmiFindInstancesBN(dictionary, "explicit_attribute", nullptr, found, 2, 1), 2);
    EXPECT_EQ(read(found[0], "name") + read(found[1], "name"), "HoldsTall");
    EXPECT_EQ(read(found[0], "parent_entity"), "Pot");
    EXPECT_EQ(edmiFindInstancesBN(dictionary, "explicit_attribute", nullptr, found, 4, 7), 0);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
}

TEST_F(Dictionary, RefusesWhatTheSchemaLacks) {
    EXPECT_EQ(read(edmiGetDefinedTypeBN("Trial", "HEIGHT"), "Name"), "Height");
    EXPECT_EQ(edmiGetDefinedTypeBN("garden", "Height"), edmiGetDefinedTypeBN("Trial", "Height"));

    const SdaiInstance height = edmiGetDefinedTypeBN("Trial", "Height");
    struct Case { const char* name; std::function<SdaiInstance()> ask; int code; };
    const Case cases[] = {
        {"unknown entity",     [&] { return sdaiGetEntity(model, "Wall"); },                     sdaiNoSuchType},
        {"type as entity",     [&] { return sdaiGetEntity(model, "Height"); },                   sdaiNoSuchType},
        {"no name",            [&] { return sdaiGetEntity(model, nullptr); },                    sdaiNoSuchType},
        {"unknown model",      [&] { return sdaiGetEntity(model + 1000, "Tree"); },              kNotOpen},
        {"unknown type",       [&] { return edmiGetDefinedTypeBN("Trial", "Width"); },           sdaiNoSuchType},
        {"unknown schema",     [&] { return edmiGetDefinedTypeBN("Kitchen", "Height"); },        kNoSuchSchema},
        {"no schema",          [&] { return edmiGetDefinedTypeBN(nullptr, "Height"); },          kNoSuchSchema},
        {"subtypes of a type", [&] { int n = 0; edmiGetSubtypes(height, 0x400, &n, nullptr); return SdaiInstance(n); }, sdaiNoSuchType},
        {"model of instances", [&] { return SdaiInstance(edmiFindInstancesBN(model, "inverse_attribute", "", nullptr, 0, 0)); }, kNotOpen},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(c.ask(), 0u);
        EXPECT_EQ(sdaiErrorQuery(), c.code);
    }
}

TEST_F(Dictionary, ForgetsItsIdsWithTheDatabase) {
    const SdaiInstance old = sdaiGetEntity(model, "Tree");
    edmiCloseDatabase("test");
    EXPECT_EQ(edmiGetDefinedTypeBN("Trial", "Height"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);

    edmiOpenDatabase(folder.c_str(), "test", "test");
    define(kGarden, "Trial");
    const SdaiModel next = makeModel("data", "Trial");
    EXPECT_NE(sdaiGetEntity(next, "Tree"), old);
    EXPECT_EQ(read(old, "Name"), "no entry");
}

}  // namespace
}  // namespace sdai
