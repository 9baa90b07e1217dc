#include "tests/sdai/calls/TestDatabase.h"

namespace sdai {
namespace {

namespace fs = std::filesystem;

constexpr const char* kSchema = "SCHEMA Small; ENTITY Thing; Name : STRING; END_ENTITY; END_SCHEMA;";

// `testing` is `sdai::testing` here, not that of GoogleTest.
class Session : public testing::TestDatabase {};

TEST_F(Session, OnlyOneDatabaseIsOpenAndIdsOfOthersAreInvalid) {
    define(kSchema, "Small");
    const SdaiModel old = makeModel("data", "Small");
    edmiOpenDatabase(folder.c_str(), "test", "test");
    EXPECT_EQ(sdaiErrorQuery(), kExistsAlready);

    edmiCloseDatabase("TEST");
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    edmiCloseDatabase("test");
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);

    edmiOpenDatabase(folder.c_str(), "test", "test");
    define(kSchema, "Small");
    const SdaiModel fresh = makeModel("data", "Small");
    EXPECT_NE(fresh, old);
    sdaiCloseModel(old);
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen) << "an owner of the first database must not close the second's model";
    sdaiCloseModel(fresh);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
}

TEST_F(Session, KeepsItsFilesPrivateAndDeletesThem) {
    define(kSchema, "Small");
    EXPECT_EQ(fs::status(folder).permissions(), fs::perms::owner_all);
    EXPECT_NE(edmiGetSchema("Small"), 0u);
    EXPECT_TRUE(fs::exists(folder / "schema.log"));
    EXPECT_FALSE(fs::exists("schema.log"));

    edmiDeleteDatabase(folder.c_str(), "test", "test");
    EXPECT_EQ(sdaiErrorQuery(), kExistsAlready) << "an open database can't be deleted";
    edmiCloseDatabase("test");
    edmiDeleteDatabase(folder.c_str(), "test", "test");
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    fs::remove(folder / "Small.exp");
    EXPECT_TRUE(fs::is_empty(folder));
    edmiDeleteDatabase(folder.c_str(), "test", "test");
    EXPECT_EQ(sdaiErrorQuery(), kBadFile);
    edmiOpenDatabase(folder.c_str(), "test", "test");
    EXPECT_EQ(sdaiErrorQuery(), kBadFile);
}

TEST_F(Session, RefusesMissingAndInvalidSchemas) {
    struct Case {
        const char* name;
        const char* text;
        int code;
    };
    const Case cases[] = {
        {"missing", nullptr, kBadFile},
        {"empty", "", kBadSyntax},
        {"letter", "Dear Sir or Madam", kBadSyntax},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const std::string file = folder / c.name;
        if (c.text) std::ofstream(file) << c.text;
        int errors = 0;
        edmiDefineSchema(file.c_str(), "schema.log", c.name, 0, nullptr, &errors);
        EXPECT_EQ(sdaiErrorQuery(), c.code);
        EXPECT_GT(errors, 0);
        EXPECT_EQ(edmiGetSchema(c.name), 0u);
        EXPECT_EQ(sdaiErrorQuery(), kNoSuchSchema);
    }
}

TEST_F(Session, ReportsFaultySchemasWhenTheyAreFirstUsed) {
    define(kSchema, "Small");
    define("SCHEMA Cut; ENTITY Thing; Name :", "Cut");
    EXPECT_EQ(edmiGetSchema("Cut"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kNoSuchSchema);
    EXPECT_NE(edmiGetSchema("Small"), 0u);
    std::ifstream file(folder / "schema.log");
    const std::string log{std::istreambuf_iterator<char>(file), {}};
    EXPECT_NE(log.find("Cut.exp: "), log.npos);
    EXPECT_EQ(log.find("Cut.exp: 0 errors"), log.npos) << log;
}

TEST_F(Session, FindsModelsByNameIgnoringCase) {
    define(kSchema, "Small_FINAL");
    const SdaiModel data = makeModel("data", "SMALL_final");
    EXPECT_EQ(edmiGetModelBN("datarepository", "Data"), data);
    EXPECT_EQ(edmiGetModel(edmiOpenRepositoryBN("DataRepository", 1), "DATA"), data);
    EXPECT_NE(edmiGetModel(edmiOpenRepositoryBN("DictionaryRepository", 1), "SMALL_FINAL_DICTIONARY_DATA"), 0u);
    EXPECT_NE(makeModel("header", "header_section_schema"), data);

    EXPECT_EQ(edmiCreateModel(edmiOpenRepositoryBN("DataRepository", 1), "DATA", edmiGetSchema("Small"), 0), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kExistsAlready);
    EXPECT_EQ(edmiGetModelBN("DataRepository", "other"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);
}

TEST_F(Session, TracesRefusedCallsOnceTheFolderExists) {
    const fs::path file = folder / "later" / "trace.log";
    edmiTrace(0x200, 0x6160000, 0, file.c_str());
    edmiTrace(0x400, 0, 0, nullptr);
    edmiCloseDatabase("other");
    edmiFree(nullptr);
    fs::create_directory(folder / "later");
    edmiTrace(0x1000, 0, 0, nullptr);
    std::ifstream trace(file);
    std::string line;
    EXPECT_TRUE(std::getline(trace, line));
    EXPECT_EQ(line, std::string("edmiCloseDatabase: ") + edmiGetErrorText(kNotOpen));
    EXPECT_FALSE(std::getline(trace, line));
}

}    // namespace
}    // namespace sdai
