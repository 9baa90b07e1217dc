// Round trips of the layers of slabs and walls.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <regex>

#include "tests/app/ProgramFixture.h"
#include "tests/valid/FindFaults.h"

namespace {

class LayersTest : public ProgramFixture {};

// A floor, one half of a gable roof, and a wall that is rotated by 30 degrees and thinner at its end. The last two are
// imported as in-place components. The first layer of floor and roof is at the top. That of the wall begins 0.125 m
// beside its axis, which runs in its middle.
TEST_F(LayersTest, KeepTheirDirectionAndOffset) {
    std::ofstream(folder / "first.ifc") << projectFile(
        R"(#10=IFCSLAB('0000000000000000000002',$,'Floor',$,$,#8,#50,$,.FLOOR.);
#11=IFCSLAB('0000000000000000000003',$,'Roof',$,$,#20,#50,$,.ROOF.);
#12=IFCWALL('0000000000000000000004',$,'Wall',$,$,#24,#51,$);
#20=IFCLOCALPLACEMENT($,#21);
#21=IFCAXIS2PLACEMENT3D(#22,#23,$);
#22=IFCCARTESIANPOINT((0.,0.,3.));
#23=IFCDIRECTION((0.,-0.5,0.8660254037844386));
#24=IFCLOCALPLACEMENT($,#25);
#25=IFCAXIS2PLACEMENT3D(#5,$,#26);
#26=IFCDIRECTION((0.8660254037844386,0.5,0.));
#30=IFCMATERIALLAYERSET((#31,#32),'Built up');
#31=IFCMATERIALLAYER(#33,0.05,$);
#32=IFCMATERIALLAYER(#34,0.2,$);
#33=IFCMATERIAL('Screed');
#34=IFCMATERIAL('Concrete');
#35=IFCMATERIALLAYERSETUSAGE(#30,.AXIS3.,.NEGATIVE.,0.25);
#36=IFCRELASSOCIATESMATERIAL('0000000000000000000005',$,$,$,(#10,#11),#35);
#37=IFCMATERIALLAYERSETUSAGE(#30,.AXIS2.,.NEGATIVE.,0.125);
#38=IFCRELASSOCIATESMATERIAL('0000000000000000000006',$,$,$,(#12),#37);
#50=IFCPRODUCTDEFINITIONSHAPE($,$,(#52));
#51=IFCPRODUCTDEFINITIONSHAPE($,$,(#53,#66));
#52=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#54));
#53=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#55));
#54=IFCEXTRUDEDAREASOLID(#56,#4,#7,0.25);
#55=IFCEXTRUDEDAREASOLID(#57,#4,#7,3.);
#56=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#58);
#57=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#59);
#58=IFCPOLYLINE((#60,#61,#62,#63,#60));
#59=IFCPOLYLINE((#60,#61,#64,#65,#60));
#60=IFCCARTESIANPOINT((0.,0.));
#61=IFCCARTESIANPOINT((5.,0.));
#62=IFCCARTESIANPOINT((5.,4.));
#63=IFCCARTESIANPOINT((0.,4.));
#64=IFCCARTESIANPOINT((5.,0.1));
#65=IFCCARTESIANPOINT((0.,0.25));
#66=IFCSHAPEREPRESENTATION(#2,'Axis','Curve2D',(#67));
#67=IFCPOLYLINE((#68,#69));
#68=IFCCARTESIANPOINT((0.,0.125));
#69=IFCCARTESIANPOINT((5.,0.05));
)");
    for (const auto& [from, to] : {std::pair{"first.ifc", "second.ifc"}, {"second.ifc", "third.ifc"}}) {
        SCOPED_TRACE(to);
        ASSERT_EQ(run(std::string("export ") + from + " " + to).exitCode, 0);
        expectValid(folder / to);
        const std::string text = readText(to);
        std::vector<std::string> usages;
        const std::regex pattern(R"(IFCMATERIALLAYERSETUSAGE\(#\d+,\.(\w+)\.,\.(\w+)\.,([-+.\dE]+)\))");
        for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
            usages.push_back((*match)[1].str() + " " + (*match)[2].str() + " " +
                             std::to_string(std::stod((*match)[3])));
        EXPECT_THAT(usages, ::testing::ElementsAre("AXIS3 NEGATIVE 0.250000", "AXIS3 NEGATIVE 0.250000",
                                                   "AXIS2 NEGATIVE 0.125000"));
        EXPECT_THAT(text, ::testing::ContainsRegex("IFCMATERIALLAYERSET\\(\\(#[0-9]+,#[0-9]+\\),'Built up'\\)"));
    }
}

// The floor is extruded downwards from a sloped surface. The surface's lowest corners are as high above the placement
// as the floor is thick, measured vertically.
TEST_F(LayersTest, StayInOrderOnASlope) {
    std::ofstream(folder / "first.ifc") << projectFile(
        R"(#10=IFCSLAB('0000000000000000000002',$,'Floor',$,$,#8,#50,$,.FLOOR.);
#30=IFCMATERIALLAYERSET((#31,#32),$);
#31=IFCMATERIALLAYER(#33,0.08,$);
#32=IFCMATERIALLAYER(#33,0.4,$);
#33=IFCMATERIAL('Concrete');
#35=IFCMATERIALLAYERSETUSAGE(#30,.AXIS3.,.NEGATIVE.,0.);
#36=IFCRELASSOCIATESMATERIAL('0000000000000000000005',$,$,$,(#10),#35);
#50=IFCPRODUCTDEFINITIONSHAPE($,$,(#52));
#52=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#54));
#54=IFCEXTRUDEDAREASOLID(#56,#57,#60,0.6);
#56=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,#61);
#57=IFCAXIS2PLACEMENT3D(#5,#58,#59);
#58=IFCDIRECTION((-0.6,0.,0.8));
#59=IFCDIRECTION((0.8,0.,0.6));
#60=IFCDIRECTION((-0.6,0.,-0.8));
#61=IFCPOLYLINE((#62,#63,#64,#65,#62));
#62=IFCCARTESIANPOINT((1.,0.));
#63=IFCCARTESIANPOINT((1.,2.));
#64=IFCCARTESIANPOINT((5.,2.));
#65=IFCCARTESIANPOINT((5.,0.));
)");
    ASSERT_EQ(run("export first.ifc second.ifc").exitCode, 0);
    const std::string text = readText("second.ifc");
    EXPECT_LT(text.find(",0.08,$);"), text.find(",0.4,$);"));
}

// In the older schemas, IsVentilated is a boolean, not a logical.
TEST_F(LayersTest, StayVentilatedInAnOlderSchema) {
    std::ofstream(folder / "first.ifc") << projectFile(
        R"(#10=IFCSLAB('0000000000000000000002',$,'Roof',$,$,#8,#50,$,.ROOF.);
#30=IFCMATERIALLAYERSET((#31),'Cold roof');
#31=IFCMATERIALLAYER(#33,0.25,.T.);
#33=IFCMATERIAL('Air');
#36=IFCRELASSOCIATESMATERIAL('0000000000000000000005',$,$,$,(#10),#30);
#50=IFCPRODUCTDEFINITIONSHAPE($,$,(#52));
#52=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#54));
#54=IFCEXTRUDEDAREASOLID(#56,#4,#7,0.25);
#56=IFCRECTANGLEPROFILEDEF(.AREA.,$,#57,5.,4.);
#57=IFCAXIS2PLACEMENT2D(#58,$);
#58=IFCCARTESIANPOINT((0.,0.));
)");
    ASSERT_EQ(run("export first.ifc second.ifc --as ifc2x2").exitCode, 0);
    ASSERT_EQ(run("export second.ifc third.ifc --as ifc2x2").exitCode, 0);
    EXPECT_THAT(readText("third.ifc"), ::testing::HasSubstr(",0.25,.T.)"));
}

}    // namespace
