// The import command with its table of products, and the script that compares such tables.
#include <gmock/gmock.h>

#include <fstream>

#include "tests/SourceTree.h"
#include "tests/app/ProgramFixture.h"

namespace {

using ::testing::HasSubstr;
using ::testing::Not;

// A building in millimetres. The site is far from the origin, and rotated by 90 degrees; the storey is 3 m up in a
// building 1 m above the site. It has a beam of 4 x 0.2 x 2.5 m at x = 10 m, and a tank whose shape isn't supported.
constexpr const char* kBuilding = R"(#1=IFCPROJECT('p',$,$,$,$,$,$,(#7),#2);
#2=IFCUNITASSIGNMENT((#3));
#3=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);
#4=IFCAXIS2PLACEMENT3D(#5,$,$);
#5=IFCCARTESIANPOINT((0.,0.,0.));
#6=IFCDIRECTION((0.,0.,1.));
#7=IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,$,#4,$);
#8=IFCDIRECTION((0.,1.,0.));
#10=IFCSITE('site',$,$,$,$,#11,$,$,.ELEMENT.,$,$,$,$,$);
#11=IFCLOCALPLACEMENT($,#12);
#12=IFCAXIS2PLACEMENT3D(#13,#6,#8);
#13=IFCCARTESIANPOINT((5000000.,700000.,100000.));
#20=IFCBUILDING('building',$,$,$,$,#21,$,$,.ELEMENT.,$,$,$);
#21=IFCLOCALPLACEMENT(#11,#22);
#22=IFCAXIS2PLACEMENT3D(#23,$,$);
#23=IFCCARTESIANPOINT((0.,0.,1000.));
#30=IFCBUILDINGSTOREY('storey',$,'First\X\1Bfloor',$,$,#31,$,$,.ELEMENT.,3000.);
#31=IFCLOCALPLACEMENT(#21,#32);
#32=IFCAXIS2PLACEMENT3D(#33,$,$);
#33=IFCCARTESIANPOINT((0.,0.,3000.));
#40=IFCRELAGGREGATES('r1',$,$,$,#1,(#10));
#41=IFCRELAGGREGATES('r2',$,$,$,#10,(#20));
#42=IFCRELAGGREGATES('r3',$,$,$,#20,(#30));
#43=IFCRELCONTAINEDINSPATIALSTRUCTURE('r4',$,$,$,(#70,#80),#30);
#50=IFCLOCALPLACEMENT(#31,#51);
#51=IFCAXIS2PLACEMENT3D(#52,$,$);
#52=IFCCARTESIANPOINT((10000.,0.,0.));
#60=IFCEXTRUDEDAREASOLID(#62,#4,#6,2500.);
#62=IFCRECTANGLEPROFILEDEF(.AREA.,$,#63,4000.,200.);
#63=IFCAXIS2PLACEMENT2D(#64,$);
#64=IFCCARTESIANPOINT((2000.,100.));
#70=IFCBEAM('beam',$,'A\X\09beam\X\9B',$,$,#50,#71,$);
#71=IFCPRODUCTDEFINITIONSHAPE($,$,(#72));
#72=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60));
#80=IFCFLOWSTORAGEDEVICE('tank',$,'Tank',$,$,#50,#81,$);
#81=IFCPRODUCTDEFINITIONSHAPE($,$,(#82));
#82=IFCSHAPEREPRESENTATION(#7,'Body','CSG',(#83));
#83=IFCCSGSOLID(#84);
#84=IFCRECTANGULARPYRAMID(#4,500.,500.,500.);
)";

struct ImportTest : ProgramFixture {
    ImportTest() {
        const std::string building = stepFile(kBuilding);
        std::ofstream(folder / "building.ifc") << building;
        const std::size_t beam = building.find("#70=IFCBEAM");
        std::ofstream(folder / "tank.ifc") << std::string(building).erase(beam, building.find('\n', beam) + 1 - beam);
    }
};

TEST_F(ImportTest, ListsProductsInTheCoordinatesOfTheFile) {
    const Outcome outcome = run("import building.ifc --list");
    EXPECT_EQ(outcome.exitCode, 3) << "the tank is missing";
    EXPECT_THAT(
        outcome.output,
        ::testing::StartsWith(
            "step\tifc\tguid\tkind\tcategory\tlevel\tname\tvolume\tminx\tminy\tminz\tmaxx\tmaxy\tmaxz\n"
            "70\tIfcBeam\tbeam\tFamilyInstance\tStructural Framing\tFirst floor\tA beam \t2\t"
            "4999.8000\t710.0000\t104.0000\t5000.0000\t714.0000\t106.5000\nquorbin: building.ifc was only partly imported. "));
}

// The volume of the parts mustn't count twice.
TEST_F(ImportTest, ListsAssembliesWithoutABody) {
    std::ofstream(folder / "front.ifc") << stepFile(std::string(kBuilding) + R"(
#44=IFCRELCONTAINEDINSPATIALSTRUCTURE('r5',$,$,$,(#90),#30);
#90=IFCCURTAINWALL('front',$,'Front',$,$,#50,$,$);
#91=IFCRELAGGREGATES('r6',$,$,$,#90,(#92));
#92=IFCPLATE('pane',$,'Pane',$,$,#50,#71,$);
)");
    const Outcome outcome = run("import front.ifc --list");
    EXPECT_THAT(outcome.output,
                HasSubstr("\n90\tIfcCurtainWall\tfront\tFamilyInstance\tWalls\tFirst floor\tFront\t\t\t\t\t\t\t\n"));
    EXPECT_THAT(outcome.output, HasSubstr("\tPane\t2\t4999.8000\t"));
}

// The README's example.
TEST_F(ImportTest, ImportsTheWholeExample) {
    fs::copy(inSourceTree("examples/cottage.ifc"), folder);
    const Outcome outcome = run("import cottage.ifc --list");
    const double frontVolume = 5.4 * 0.3 * 2.5, openingVolume = (1 * 2 + 1.6 * 1) * 0.3,
                 gableVolume = (4 * 2.5 + 4 * 1 / 2.) * 0.3;
    struct Product {
        const char* name;
        double volume;
    };
    const Product products[] = {
        {"Front", frontVolume - openingVolume},
        {"Back", frontVolume},
        {"Left gable", gableVolume},
        {"Right gable", gableVolume},
        {"Front door", 1 * 2 * 0.05},
        {"Front window", 1.6 * 1 * 0.05},
        {"Floor slab", 6 * 4 * 0.2},
        {"Roof", 5 * 0.2 * 7},
        {"Parlour", 5.4 * 3.4 * 2.5},
    };
    for (const Product& product : products) {
        std::ostringstream cells;
        cells << '\t' << product.name << '\t' << product.volume << '\t';
        EXPECT_THAT(outcome.output, HasSubstr(cells.str()));
    }
    EXPECT_EQ(std::ranges::count(outcome.output, '\n'), 1 + std::ssize(products)) << outcome.output;
}

TEST_F(ImportTest, ReportsWhatWasImportedAndWhatWasnt) {
    const Outcome outcome = run("import building.ifc");
    EXPECT_EQ(outcome.exitCode, 3);
    for (const char* line : {"Imported products: 1\n", "\n   4.000  First floor\n", "\n       1  Structural Framing\n",
                             "\nProducts left out\n       1  IfcFlowStorageDevice: Tank\n", "\nWarnings\n", "#80\n"})
        EXPECT_THAT(outcome.output, HasSubstr(line));
}

TEST_F(ImportTest, FailsWhenNothingWasImported) {
    const Outcome outcome = run("import tank.ifc");
    EXPECT_EQ(outcome.exitCode, 1);
    EXPECT_THAT(outcome.output, HasSubstr("       1  IfcFlowStorageDevice: Tank\n"));
    EXPECT_THAT(outcome.output, HasSubstr("quorbin: no part of tank.ifc was imported\n"));
}

// A ball is subtracted from a corner of the beam.
TEST_F(ImportTest, ContinuesWithoutTheSolidKernel) {
    std::string building = stepFile(kBuilding);
    building.replace(building.find("(#60));"), 7,
                     "(#90));\n#90=IFCBOOLEANRESULT(.DIFFERENCE.,#60,#91);\n#91=IFCSPHERE(#4,90.);");
    std::ofstream(folder / "ball.ifc") << building;
    fs::create_directories(folder / "bin");
    for (const char* file : {"quorbin", "libhost.so", "libQuorbin.so", "libexporter.so"})
        fs::copy(kProgramFolder / file, folder / "bin" / file);
    fs::copy(inSourceTree("EDM"), folder / "bin/EDM");
    constexpr const char* kWarning = "The program solid-kernel can't be started.";
    EXPECT_THAT(run("import ball.ifc").output, Not(HasSubstr(kWarning)));
    EXPECT_EQ(runCommand(kQuorbin + " import ball.ifc --list >&-; exit $?").exitCode, 1)
        << "the table was sent to the kernel";
    const Outcome outcome = runCommand("bin/quorbin import ball.ifc");
    EXPECT_EQ(outcome.exitCode, 3);
    EXPECT_THAT(outcome.output, AllOf(HasSubstr("Imported products: 1\n"), HasSubstr(kWarning)));
}

// Imports a file with an empty building, and one that also has a grid. Neither has a storey.
TEST_F(ImportTest, AcceptsFilesWithNothingButAGrid) {
    const std::string project = R"(
#1=IFCPROJECT('p',$,$,$,$,$,$,$,$);
#2=IFCBUILDING('b',$,$,$,$,$,$,$,.ELEMENT.,$,$,$);
#3=IFCRELAGGREGATES('r',$,$,$,#1,(#2));
)";
    std::ofstream(folder / "nothing.ifc") << stepFile(project);
    std::ofstream(folder / "grid.ifc") << stepFile(project + R"(
#4=IFCGRID('g',$,$,$,$,$,$,(#5),(#5),$);
#5=IFCGRIDAXIS('A',#6,.T.);
#6=IFCPOLYLINE((#7,#8));
#7=IFCCARTESIANPOINT((0.,0.));
#8=IFCCARTESIANPOINT((0.,5.));
)");
    const Outcome nothing = run("import nothing.ifc"), grid = run("import grid.ifc");
    EXPECT_EQ(nothing.exitCode, 1);
    EXPECT_THAT(
        nothing.output,
        HasSubstr(
            "The file holds no part of a building that can be imported.\nquorbin: no part of nothing.ifc was imported\n"));
    EXPECT_EQ(grid.exitCode, 0) << grid.output;
    EXPECT_THAT(grid.output, HasSubstr("       2  Grids\n"));
}

TEST_F(ImportTest, TablesAreComparedByProduct) {
    constexpr const char* kHeading = "step\tifc\tguid\tvolume\tminx\tminy\tminz\tmaxx\tmaxy\tmaxz\n";
    const std::string wall = "7\tIfcWall\tw\t2.0\t0\t0\t0\t4.0\t0.2\t2.5\n";
    struct Case {
        const char* name;
        std::string foundRows;
        int exitCode;
        const char* output;
    };
    const Case cases[] = {
        {"the same", wall, 0, "1"},
        {"within limits", "7\tIfcWall\tw\t2.019\t0\t0\t0\t4.001\t0.2\t2.5\n", 0, "1"},
        {"too large", "7\tIfcWall\tw\t2.03\t0\t0\t0\t4.0\t0.2\t2.5\n", 1, "#7 IfcWall: volume: 2.03 m³ instead of 2\n"},
        {"moved", "7\tIfcWall\tw\t2.0\t0\t0\t0\t4.002\t0.2\t2.5\n", 1, "#7 IfcWall: box: maxx +0.0020 m\n"},
        {"without a solid", "7\tIfcWall\tw\t\t\t\t\t\t\t\n", 1, "#7 IfcWall: box: none\n"},
        {"missing", "", 1, "IfcWall"},
        {"one too many", wall + "8\tIfcDoor\td\t\t\t\t\t\t\t\n", 1, "IfcDoor"},
    };
    std::ofstream(folder / "expected.tsv") << kHeading << wall;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::ofstream(folder / "found.tsv") << kHeading << c.foundRows;
        const Outcome outcome = runCommand(inSourceTree("tools/compare-import") + " found.tsv expected.tsv");
        EXPECT_EQ(outcome.exitCode, c.exitCode) << outcome.output;
        EXPECT_THAT(outcome.output, HasSubstr(c.output));
        EXPECT_THAT(outcome.output, Not(HasSubstr("Traceback")));
    }
}

}    // namespace
