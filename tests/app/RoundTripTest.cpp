// Buildings that leave the program and come back.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "tests/SourceTree.h"
#include "tests/app/ProgramFolder.h"
#include "tests/valid/ValidFile.h"

namespace {

using ::testing::HasSubstr;

class RoundTripTest : public ProgramFolder {
protected:
    // Class, GlobalId, kind, category, level, name, volume and box of each product: all but its number in the file.
    std::vector<std::string> list(const char* file) const {
        std::istringstream rows(run(std::string("import ") + file + " --list").output);
        std::vector<std::string> products;
        for (std::string row; std::getline(rows, row);) products.push_back(row.substr(row.find('\t') + 1));
        return products;
    }
};

TEST_F(RoundTripTest, BringsTheSameBuildingBack) {
    fs::copy(inSourceTree("examples/cottage.ifc"), folder);
    for (const char* out : {"out.ifc", "out.ifcXML", "out.ifcZIP"}) {
        SCOPED_TRACE(out);
        const Outcome outcome = run(std::string("export cottage.ifc ") + out);
        ASSERT_EQ(outcome.exitCode, 0) << outcome.output;
        EXPECT_THAT(list(out), ::testing::UnorderedElementsAreArray(list("cottage.ifc")));
    }
    expectValid(folder / "out.ifc");
}

TEST_F(RoundTripTest, WritesTheSampleBuilding) {
    const Outcome outcome = run("export --sample out.ifc");
    EXPECT_THAT(outcome.output, HasSubstr("IfcWall"));
    expectValid(folder / "out.ifc");
}

// Nobody's last good file may go with a failed export.
TEST_F(RoundTripTest, KeepsTheOldFileWhenAnExportFails) {
    fs::copy(inSourceTree("examples/cottage.ifc"), folder);
    std::ofstream(folder / "old.ifc") << "the old one";
    std::ofstream(folder / "empty.ifc") << stepFile("");
    fs::create_directory(folder / "folder.ifc");
    struct Case { const char* arguments; const char* output; };
    const Case cases[] = {
        {"empty.ifc old.ifc",      "empty.ifc holds no project"},
        {"missing.ifc old.ifc",    "there is no file missing.ifc"},
        {"cottage.ifc old.doc",    "old.doc should end in .ifc, .ifcXML or .ifcZIP"},
        {"cottage.ifc no/out.ifc", "no/out.ifc can't be written"},
        {"cottage.ifc folder.ifc", "folder.ifc can't be written"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.arguments);
        const Outcome outcome = run(std::string("export ") + c.arguments);
        EXPECT_EQ(outcome.exitCode, 1);
        EXPECT_THAT(outcome.output, HasSubstr(c.output));
    }
    EXPECT_EQ(fs::file_size(folder / "old.ifc"), 11);
}

}  // namespace
