// The calls that read and write STEP files, and what the writer adds to the header.
#include <gmock/gmock.h>

#include "sdai/store/Database.h"
#include "tests/sdai/calls/TestDatabase.h"
#include "tests/sdai/step/StepRoundTrip.h"

using namespace sdai;
using sdai::testing::stepFileOf;
using ::testing::HasSubstr;
using ::testing::MatchesRegex;

namespace {

class StepWriterTest : public sdai::testing::StepRoundTrip {};

TEST_F(StepWriterTest, FillsInMissingHeaderValues) {
    const std::string emptyFile = stepFileOf("");
    EXPECT_THAT(copy(emptyFile).header,
                MatchesRegex("FILE_DESCRIPTION\\(\\(''\\),'2;1'\\);\n"
                             "FILE_NAME\\('out.ifc','....-..-..T..:..:..',\\(''\\),\\(''\\),'','',''\\);\n"
                             "FILE_SCHEMA\\(\\('TRIAL'\\)\\);\n"));

    std::string headerRecords =
        "FILE_DESCRIPTION(('ViewDefinition [CoordinationView]','x'),'2;2');\n"
        "FILE_NAME('M\\X2\\00FC\\X0\\ller','2008-01-01T00:00:00',('Architect'),('Office'),'a','b','c');\n";
    std::string text = emptyFile;
    text.replace(text.find("FILE_D"), text.find("FILE_S") - text.find("FILE_D"), headerRecords);
    text.replace(text.find("'TRIAL'"), 7, "'TRIAL { 1 0 10303 }'");
    EXPECT_EQ(copy(text).header, headerRecords + "FILE_SCHEMA(('TRIAL'));\n");
}

TEST_F(StepWriterTest, WritesTheSameWithAnyNumberOfThreads) {
    std::string records;
    for (int i = 1; i <= 60'000; ++i) records += '#' + std::to_string(i) + "=POINT((" + std::to_string(i) + ".5));\n";
    for (const int threads : {1, 5}) {
        EXPECT_TRUE(copy(stepFileOf(records), {.threads = threads, .pieceBytes = 100'000}).records == records);
    }
}

class StepFileCallsTest : public sdai::testing::TestDatabase {
protected:
    StepFileCallsTest() : TestDatabase(sdai::testing::kTrialSchema) {}

    std::string write(const char* name, const std::string& text) const {
        std::ofstream(folder / name) << text;
        return folder / name;
    }

    int read(const std::string& file) {
        edmiReadStepFileEx("DataRepository", "zqk", nullptr, nullptr, file.c_str(), (file + ".log").c_str(), nullptr,
                           nullptr, 0x42040002, &model, &warnings, &errors, nullptr);
        return sdaiErrorQuery();
    }

    int writeModel(const std::string& file) {
        edmiWriteStepFileEx("DataRepository", "zqk", "DataRepository", "ifc_HeaderModel", file.c_str(),
                            (file + ".log").c_str(), nullptr, 0x2000, 15, &warnings, &errors, nullptr);
        return sdaiErrorQuery();
    }

    SdaiModel model = 0;
    int warnings = -1;
    int errors = -1;
};

TEST_F(StepFileCallsTest, ReadsModelAndHeaderAndWritesThemAgain) {
    const std::string house = write("house.ifc", stepFileOf("#5=POINT((1.));\n#7=DOOR();\n"));
    EXPECT_EQ(read(house), sdaiOK);
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(warnings, 0);
    EXPECT_EQ(model, edmiGetModelBN("DataRepository", "zqk"));
    EXPECT_NE(edmiGetModelBN("DataRepository", "ifc_HeaderModel"), 0u);
    EXPECT_THAT(textOf(house + ".log"), HasSubstr("#7"));

    EXPECT_EQ(writeModel(folder / "copy.ifc"), sdaiOK);
    EXPECT_EQ(errors, 0);
    EXPECT_THAT(textOf(folder / "copy.ifc"), HasSubstr("DATA;\n#5=POINT((1.));\nENDSEC;\n"));
    EXPECT_THAT(textOf(folder / "copy.ifc.log"), HasSubstr("0 errors"));
}

// Callers can't create a list that names its type, but can put one that they have read.
TEST_F(StepFileCallsTest, CopiesListsThatNameTheirType) {
    ASSERT_EQ(read(write("in.ifc", stepFileOf("#1=VALUE(WHOLE((1,2)),$,$);\n#2=VALUE(LABEL('a'),$,$);\n"))), sdaiOK);
    const SdaiAggregate values = sdaiGetEntityExtent(model, sdaiGetEntity(model, "Value"));
    SdaiInstance copiedFrom = 0, copiedTo = 0;
    edmiGetAggrElement(values, 0, sdaiINSTANCE, &copiedFrom);
    edmiGetAggrElement(values, 1, sdaiINSTANCE, &copiedTo);
    tSdaiSelect list, *address = &list;
    ASSERT_NE(sdaiGetAttrBN(copiedFrom, "Given", sdaiSELECT, &address), nullptr);
    sdaiPutAttrBN(copiedTo, "Given", sdaiSELECT, &list);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    tSdaiSelect three;
    three.kind = sdaiINTEGER, three.value.integer = 3;
    sdaiAppend(list.value.id, sdaiSELECT, &three);
    edmiFree(list.path);
    ASSERT_EQ(writeModel(folder / "out.ifc"), sdaiOK);
    EXPECT_THAT(textOf(folder / "out.ifc"), HasSubstr("#1=VALUE(WHOLE((1,2,3)),$,$);\n#2=VALUE(WHOLE((1,2)),$,$);\n"));
}

TEST_F(StepFileCallsTest, FailuresLeaveModelsAndFilesUnchanged) {
    ASSERT_EQ(read(write("house.ifc", stepFileOf("#5=POINT((1.));\n"))), sdaiOK);
    std::filesystem::create_directory(folder / "sub");
    const SdaiModel oldModel = model;
    const SdaiModel oldHeader = edmiGetModelBN("DataRepository", "ifc_HeaderModel");
    for (const std::string& bad :
         {write("bad.ifc", "nothing"), std::string(folder / "missing.ifc"), std::string(folder / "sub")}) {
        SCOPED_TRACE(bad);
        EXPECT_NE(read(bad), sdaiOK);
        EXPECT_EQ(errors, 1);
        EXPECT_EQ(model, 0u);
        EXPECT_THAT(textOf(bad + ".log"), HasSubstr("1 error"));
    }
    EXPECT_EQ(edmiGetModelBN("DataRepository", "zqk"), oldModel);
    EXPECT_EQ(edmiGetModelBN("DataRepository", "ifc_HeaderModel"), oldHeader);

    EXPECT_NE(writeModel(folder / "missing" / "out.ifc"), sdaiOK);
    EXPECT_EQ(errors, 1);
    edmiCloseDatabase("test");
    EXPECT_NE(read(folder / "house.ifc"), sdaiOK);
    EXPECT_NE(writeModel(folder / "house.ifc"), sdaiOK);
    EXPECT_THAT(textOf(folder / "house.ifc"), HasSubstr("#5=POINT((1.));\n"));
}

}    // namespace
