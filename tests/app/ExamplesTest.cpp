// The example programs that the README mentions.
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <sstream>

#include "tests/SourceTree.h"
#include "tests/app/ProgramFixture.h"
#include "tests/valid/FindFaults.h"

namespace {

class ExamplesTest : public ProgramFixture {};

// A wall of 20 by 9 feet, 200 mm thick, has windows of 3 by 4 and 5 by 4 feet.
TEST_F(ExamplesTest, PutTwoSizesOfAWindowIntoAWall) {
    const Outcome written = runCommand((kProgramFolder / "window-family").string() + " wall.ifc");
    ASSERT_EQ(written.exitCode, 0) << written.output;
    expectValid((folder / "wall.ifc").string());
    EXPECT_TRUE(countEntities("wall.ifc").contains("IFCELEMENTQUANTITY")) << "files have quantities by default";
    const Outcome listed = run("import wall.ifc --list");
    ASSERT_EQ(listed.exitCode, 0) << listed.output;
    // In cubic feet: the wall without its openings, and for each window a pane and a frame that is 0.2 feet wide and
    // deep.
    const auto getWindowVolume = [](double width) {
        return (width * 4 - (width - 0.4) * 3.6) * 0.2 + width * 4 * 0.02;
    };
    const double thickness = 0.2 / 0.3048;
    const std::map<std::string, double> volumes{{"Wall 200 mm", (20 * 9 - (3 + 5) * 4) * thickness},
                                                {"3 feet", getWindowVolume(3)},
                                                {"5 feet", getWindowVolume(5)}};
    std::istringstream rows(listed.output);
    std::string row;
    std::getline(rows, row);
    std::size_t numRows = 0;
    for (; std::getline(rows, row); ++numRows) {
        std::istringstream rowStream(row);
        std::vector<std::string> cells(8);
        for (std::string& text : cells) std::getline(rowStream, text, '\t');
        const std::string name = cells[6].substr(0, cells[6].find(':'));
        ASSERT_TRUE(volumes.contains(name)) << row;
        EXPECT_NEAR(std::stod(cells[7]) / std::pow(0.3048, 3), volumes.at(name), 1e-3) << row;
    }
    EXPECT_EQ(numRows, volumes.size());
}

// The cottage has four walls. The example leaves out all other elements.
TEST_F(ExamplesTest, WriteTheWallsOfABuildingWithACustomExporter) {
    const Outcome written = runCommand((kProgramFolder / "wall-exporter").string() + " " +
                                       inSourceTree("examples/cottage.ifc") + " walls.ifc");
    ASSERT_EQ(written.exitCode, 0) << written.output;
    expectValid((folder / "walls.ifc").string());
    const Outcome report = run("import walls.ifc");
    EXPECT_NE(report.output.find("   2.500  Roof\n\nElements\n       4  Walls\n"), std::string::npos) << report.output;
}

}    // namespace
