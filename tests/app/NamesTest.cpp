// Names that the host needs, but that the file lacks or uses twice.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "tests/StepText.h"
#include "tests/app/ProgramFixture.h"
#include "tests/valid/FindFaults.h"

namespace {

class NamesTest : public ProgramFixture {};

// Two storeys without names, the upper one first; a room without a number before one with the number 1; two different
// lintels with the same name; a product without a name but with an opening; a stair; and two railings and a proxy
// without names that share a shape.
TEST_F(NamesTest, AreOnlyAddedWhereNeeded) {
    std::ofstream(folder / "in.ifc") << projectFile(
        R"(#10=IFCBUILDING('0000000000000000000002',$,'B',$,$,#8,$,$,.ELEMENT.,$,$,$);
#11=IFCBUILDINGSTOREY('0000000000000000000003',$,$,$,$,#8,$,$,.ELEMENT.,3.);
#12=IFCBUILDINGSTOREY('0000000000000000000004',$,$,$,$,#8,$,$,.ELEMENT.,0.);
#13=IFCRELAGGREGATES('0000000000000000000005',$,$,$,#1,(#10));
#14=IFCRELAGGREGATES('0000000000000000000006',$,$,$,#10,(#11,#12));
#15=IFCRELAGGREGATES('0000000000000000000007',$,$,$,#12,(#20,#21));
#16=IFCRELCONTAINEDINSPATIALSTRUCTURE('0000000000000000000008',$,$,$,(#22,#23,#24,#25,#40,#41,#56),#12);
#20=IFCSPACE('0000000000000000000009',$,$,$,$,#8,#30,'Store',.ELEMENT.,.INTERNAL.,$);
#21=IFCSPACE('000000000000000000000A',$,'1',$,$,#8,#30,'Hall',.ELEMENT.,.INTERNAL.,$);
#22=IFCBEAM('000000000000000000000B',$,'Lintel',$,$,#8,#30,$);
#23=IFCBEAM('000000000000000000000C',$,'Lintel',$,$,#8,#31,$);
#24=IFCFLOWTERMINAL('000000000000000000000D',$,$,$,$,#8,#30,$);
#25=IFCSTAIR('000000000000000000000E',$,$,$,$,#8,#30,$,.USERDEFINED.);
#26=IFCPROPERTYSINGLEVALUE('Colour',$,IFCLABEL('red'),$);
#27=IFCPROPERTYSET('000000000000000000000F',$,$,$,(#26));
#28=IFCRELDEFINESBYPROPERTIES('000000000000000000000G',$,$,$,(#22),#27);
#30=IFCPRODUCTDEFINITIONSHAPE($,$,(#32));
#31=IFCPRODUCTDEFINITIONSHAPE($,$,(#33));
#32=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#34));
#33=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#35));
#34=IFCEXTRUDEDAREASOLID(#36,#4,#7,2.);
#35=IFCEXTRUDEDAREASOLID(#36,#4,#7,3.);
#36=IFCRECTANGLEPROFILEDEF(.AREA.,$,#37,1.,1.);
#37=IFCAXIS2PLACEMENT2D(#38,$);
#38=IFCCARTESIANPOINT((0.,0.));
#40=IFCRAILING('000000000000000000000H',$,$,$,$,#8,#42,$,$);
#41=IFCRAILING('000000000000000000000I',$,$,$,$,#8,#43,$,$);
#42=IFCPRODUCTDEFINITIONSHAPE($,$,(#44));
#43=IFCPRODUCTDEFINITIONSHAPE($,$,(#45));
#44=IFCSHAPEREPRESENTATION(#2,'Body','MappedRepresentation',(#46));
#45=IFCSHAPEREPRESENTATION(#2,'Body','MappedRepresentation',(#47));
#46=IFCMAPPEDITEM(#48,#49);
#47=IFCMAPPEDITEM(#48,#49);
#48=IFCREPRESENTATIONMAP(#4,#32);
#49=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,$,$);
#50=IFCOPENINGELEMENT('000000000000000000000J',$,$,$,$,#8,#51,$);
#51=IFCPRODUCTDEFINITIONSHAPE($,$,(#52));
#52=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#53));
#53=IFCEXTRUDEDAREASOLID(#54,#4,#7,1.);
#54=IFCRECTANGLEPROFILEDEF(.AREA.,$,#37,0.5,0.5);
#55=IFCRELVOIDSELEMENT('000000000000000000000K',$,$,$,#24,#50);
#56=IFCBUILDINGELEMENTPROXY('000000000000000000000L',$,$,$,$,#8,#42,$,$);
)");
    for (const auto& [from, to] : {std::pair{"in.ifc", "out.ifc"}, {"out.ifc", "again.ifc"}}) {
        SCOPED_TRACE(to);
        ASSERT_EQ(run(std::string("export ") + from + " " + to).exitCode, 0);
        expectValid(folder / to);
        const std::string text = readText(to);
        for (const char* part :
             {"=IFCBUILDINGSTOREY('0000000000000000000004',#5,'Level 1',",
              "=IFCBUILDINGSTOREY('0000000000000000000003',#5,'Level 2',", "=IFCSPACE('0000000000000000000009',#5,'2',",
              "=IFCBEAM('000000000000000000000B',#5,'Lintel',$,'Lintel',",
              "=IFCBEAM('000000000000000000000C',#5,'Lintel',$,'Lintel',",
              "=IFCFLOWTERMINAL('000000000000000000000D',#5,$,$,$,", "=IFCRAILING('000000000000000000000H',#5,$,$,$,",
              "=IFCOPENINGELEMENT('000000000000000000000J',#5,$,$,",
              "=IFCBUILDINGELEMENTPROXY('000000000000000000000L',#5,'Generic Models',$,'Generic Models',",
              "=IFCPROPERTYSINGLEVALUE('Colour',$,IFCLABEL('red'),$);"})
            EXPECT_THAT(text, ::testing::HasSubstr(part));
        EXPECT_THAT(text, ::testing::Not(::testing::HasSubstr(".USERDEFINED.")));
    }
    // Generated property sets and relations keep their ids in the second file.
    const auto listIds = [&](const char* file) {
        const std::string text = readText(file);
        const std::regex id(R"(=IFC(?:PROPERTYSET|ELEMENTQUANTITY|RELDEFINESBYPROPERTIES|RELVOIDSELEMENT)\('([^']*)')");
        std::set<std::string> ids;
        for (std::sregex_iterator found(text.begin(), text.end(), id), end; found != end; ++found)
            ids.insert((*found)[1]);
        return ids;
    };
    EXPECT_EQ(listIds("again.ifc"), listIds("out.ifc"));
    EXPECT_EQ(countEntities("again.ifc"), countEntities("out.ifc"));
}

// Two columns, each of a concrete with its own colour.
TEST_F(NamesTest, TwoMaterialsMayHaveTheSameName) {
    std::string data = R"(#10=IFCRECTANGLEPROFILEDEF(.AREA.,$,#11,1.,1.);
#11=IFCAXIS2PLACEMENT2D(#12,$);
#12=IFCCARTESIANPOINT((0.,0.));
#13=IFCEXTRUDEDAREASOLID(#10,#4,#7,3.);
#14=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(#13));
#15=IFCPRODUCTDEFINITIONSHAPE($,$,(#14));
)";
    for (const std::string n : {"2", "3"})
        data += numberRecords(10 * std::stoi(n), fillIn(R"(
@0=IFCCOLUMN('000000000000000000000%',$,'Column',$,$,#8,#15,$);
@1=IFCMATERIAL('Concrete');
@2=IFCRELASSOCIATESMATERIAL('00000000000000000000A%',$,$,$,(@0),@1);
@3=IFCMATERIALDEFINITIONREPRESENTATION($,$,(@4),@1);
@4=IFCSTYLEDREPRESENTATION(#2,'Style','Material',(@5));
@5=IFCSTYLEDITEM($,(@6),$);
@6=IFCPRESENTATIONSTYLEASSIGNMENT((@7));
@7=IFCSURFACESTYLE($,.BOTH.,(@8));
@8=IFCSURFACESTYLESHADING(@9);
@9=IFCCOLOURRGB($,0.%,0.%,0.%);
)",
                                                        n, n, n, n, n));
    std::ofstream(folder / "in.ifc") << projectFile(data);
    ASSERT_EQ(run("export in.ifc out.ifc").exitCode, 0);
    ASSERT_EQ(run("export out.ifc again.ifc").exitCode, 0);
    for (const char* file : {"out.ifc", "again.ifc"}) {
        SCOPED_TRACE(file);
        expectValid(folder / file);
        auto counts = countEntities(file);
        EXPECT_EQ(counts["IFCMATERIAL"], 2);
        EXPECT_EQ(counts["IFCRELASSOCIATESMATERIAL"], 2);
        EXPECT_EQ(counts["IFCMATERIALDEFINITIONREPRESENTATION"], 2);
        EXPECT_THAT(readText(file), ::testing::Not(::testing::HasSubstr("'Concrete 1'")));
    }
}

}    // namespace
