// What the host can ask of an export besides the program's own commands.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "app/LoadedExtension.h"
#include "app/exporter/Exporter.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/project/SampleFamilies.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DatumPlane.h"
#include "tests/app/ProgramFolder.h"

namespace {

class ExportTest : public ProgramFolder {
protected:
    int exportAs(InterfaceFileType type, ADocument& document) {
        const LoadedExtension module("libQuorbin.so");
        const LoadedLibrary exporter("libexporter.so");
        const std::unique_ptr<ItfFilter> filter = module->createFilter(&document, type, FilterKind::Export);
        return exporter.function<decltype(exportFile)>("exportFile")(dynamic_cast<ItfExporter&>(*filter), document, (folder / "out.ifc").c_str());
    }
    int count(const std::string& entity) const {
        std::ifstream file(folder / "out.ifc");
        int found = 0;
        for (std::string line; std::getline(file, line);) found += line.find('=' + entity + '(') != line.npos;
        return found;
    }
};

// 6 by 0.3 m and 6 m high, with a window of 1 by 2 m that reaches from the lower storey into the upper one.
TEST_F(ExportTest, SplitsWallsByStorey) {
    constexpr double kFeet = 1 / 0.3048;
    constexpr InterfaceFileType kSplit{10};
    const std::unique_ptr<ADocument> document = createNewProject();
    const ElementId ground = document->add(std::make_unique<Level>("Ground", 0)).getId();
    document->add(std::make_unique<Level>("Upper", 3 * kFeet));
    const ElementId type = document->add(std::make_unique<BasicWallType>(0.3 * kFeet)).getId();
    VWall& wall = *makeNewWall(*document, std::make_unique<GLine>(XYZ(), XYZ(6 * kFeet, 0, 0)), type, ground, 6 * kFeet);
    const FamilySymbol& symbol = addInsert(*document, OST_Windows, 1 * kFeet, 2 * kFeet);
    ASSERT_EQ(FamilyInstance::create(*document, symbol, Trf::translation(XYZ(3, 0, 2) * kFeet), ground).setHostId(wall.getId()), 0);

    ASSERT_EQ(exportAs(kSplit, *document), 0);
    EXPECT_EQ(count("IFCWALLSTANDARDCASE"), 2);
    EXPECT_EQ(count("IFCRELVOIDSELEMENT"), 2);
    EXPECT_EQ(count("IFCRELFILLSELEMENT"), 1);
    std::istringstream rows(run("import out.ifc --list").output);
    std::vector<std::string> walls;    // storey and volume
    for (std::string row; std::getline(rows, row);) {
        std::istringstream cells(row);
        std::vector<std::string> cell(8);
        for (std::string& text : cell) std::getline(cells, text, '\t');
        if (cell[1] == "IfcWallStandardCase") walls.push_back(cell[5] + ' ' + cell[7]);
    }
    EXPECT_THAT(walls, ::testing::UnorderedElementsAre("Ground 5.1", "Upper 5.1"));
}

}  // namespace
