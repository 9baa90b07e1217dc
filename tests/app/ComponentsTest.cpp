// Round trips of doors, windows, furniture, parts of curtain walls, and shapes that are used many times.
#include <regex>

#include "tests/StepText.h"
#include "tests/app/RoundTripTest.h"

namespace {

using ::testing::HasSubstr;

// The pane is a part of the frame, which is a part of the wall. None of them may be lost or merged. Another wall has no
// parts.
TEST_F(RoundTripTest, KeepsThePartsOfACurtainWall) {
    std::ofstream(folder / "front.ifc") << stepFile(kOneStorey + R"(
#14=IFCRELCONTAINEDINSPATIALSTRUCTURE('0000000000000000000006',$,$,$,(#20,#30),#11);
#30=IFCCURTAINWALL('000000000000000000000D',$,'Planned',$,$,#50,$,$);
#20=IFCCURTAINWALL('0000000000000000000007',$,'Front',$,$,#50,$,$);
#21=IFCRELAGGREGATES('0000000000000000000008',$,$,$,#20,(#22,#23));
#22=IFCMEMBER('0000000000000000000009',$,'Post',$,$,#50,#71,$);
#23=IFCELEMENTASSEMBLY('000000000000000000000A',$,'Frame',$,$,#50,$,$,$,.NOTDEFINED.);
#24=IFCRELAGGREGATES('000000000000000000000B',$,$,$,#23,(#25));
#25=IFCPLATE('000000000000000000000C',$,'Pane',$,$,#51,#71,$);
#50=IFCLOCALPLACEMENT($,#4);
#51=IFCLOCALPLACEMENT($,#52);
#52=IFCAXIS2PLACEMENT3D(#53,$,$);
#53=IFCCARTESIANPOINT((1.,0.,0.));
#60=IFCEXTRUDEDAREASOLID(#62,#4,#6,3.);
#62=IFCRECTANGLEPROFILEDEF(.AREA.,$,#63,0.5,0.1);
#63=IFCAXIS2PLACEMENT2D(#64,$);
#64=IFCCARTESIANPOINT((0.,0.));
#71=IFCPRODUCTDEFINITIONSHAPE($,$,(#72));
#72=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60));
)");
    const Outcome outcome = run("export front.ifc out.ifc");
    EXPECT_EQ(outcome.exitCode, 0) << outcome.output;
    EXPECT_THAT(listProducts("out.ifc"), ::testing::UnorderedElementsAreArray(listProducts("front.ifc")));
    EXPECT_THAT(listProducts("out.ifc"), ::testing::IsSupersetOf({HasSubstr("IfcCurtainWall\t0000000000000000000007"),
                                                                  HasSubstr("IfcCurtainWall\t000000000000000000000D"),
                                                                  HasSubstr("IfcElementAssembly"),
                                                                  HasSubstr("IfcMember"), HasSubstr("IfcPlate")}));
    expectValid(folder / "out.ifc");
}

// The cottage's walls have no material here, so they are imported as in-place components. The spare window isn't in a
// wall, and has the shape of the door.
TEST_F(RoundTripTest, KeepsSizesAndStylesOfDoorsAndWindows) {
    std::string text = readText(inSourceTree("examples/cottage.ifc"));
    const std::string materialRelation =
        "#230=IFCRELASSOCIATESMATERIAL('3mtxIbsA14tx$MCHRXwYJ4',#2,$,$,(#50,#60,#70,#80),#228);";
    ASSERT_NE(text.find(materialRelation), text.npos);
    text.replace(text.find(materialRelation), materialRelation.size(), R"(
#900=IFCWINDOWSTYLE('0000000000000000000001',#2,'Casement',$,$,(#902,#903),$,$,.WOOD.,.SINGLE_PANEL.,.F.,.F.);
#901=IFCRELDEFINESBYTYPE('0000000000000000000002',#2,$,$,(#140,#908),#900);
#902=IFCWINDOWLININGPROPERTIES('0000000000000000000003',#2,$,$,0.05,0.07,$,$,0.25,$,$,$,$);
#903=IFCWINDOWPANELPROPERTIES('0000000000000000000004',#2,$,$,.TILTANDTURNLEFTHAND.,.MIDDLE.,0.03,0.04,$);
#904=IFCDOORSTYLE('0000000000000000000005',#2,'Entrance','oak',$,(#906,#907),$,'D-7',.SINGLE_SWING_RIGHT.,.STEEL.,.F.,.F.);
#905=IFCRELDEFINESBYTYPE('0000000000000000000006',#2,$,$,(#120),#904);
#906=IFCDOORLININGPROPERTIES('0000000000000000000007',#2,$,$,0.06,0.08,$,$,$,$,-0.01,$,$,$,$);
#907=IFCDOORPANELPROPERTIES('0000000000000000000008',#2,$,$,0.045,.SWINGING.,$,.LEFT.,$);
#908=IFCWINDOW('0000000000000000000009',#2,'Spare',$,$,#161,#122,$,2.,1.);
#909=IFCRELCONTAINEDINSPATIALSTRUCTURE('000000000000000000000A',#2,$,$,(#908),#34);)");
    std::ofstream(folder / "first.ifc") << text;
    for (const auto& [from, to] : {std::pair{"first.ifc", "second.ifc"}, {"second.ifc", "third.ifc"}}) {
        SCOPED_TRACE(to);
        ASSERT_EQ(run(std::string("export ") + from + " " + to).exitCode, 0);
        expectValid(folder / to);
        const std::string written = readText(to);
        for (const auto& [id, height, width] :
             {std::tuple{"2X7KMQBvTDXvcPdZ_aRMTJ", 1, 1.6}, {"2jHV8zEnf1tvX\\$qe0xgsmv", 2, 1}}) {
            std::smatch size;
            ASSERT_TRUE(std::regex_search(written, size, std::regex(id + std::string("'.*,([0-9.]+),([0-9.]+)\\);"))))
                << id;
            EXPECT_NEAR(std::stod(size[1]), height, 1e-9);
            EXPECT_NEAR(std::stod(size[2]), width, 1e-9);
        }
        for (const char* pattern :
             {"=IFCWINDOWSTYLE.*,.WOOD.,.SINGLE_PANEL.,", "=IFCWINDOWLININGPROPERTIES.*,0.05,0.07,\\$,\\$,0.25,",
              "=IFCDOORSTYLE.*,'Entrance','oak',.*,'D-7',.SINGLE_SWING_RIGHT.,.STEEL.,",
              "=IFCWINDOWPANELPROPERTIES.*,.TILTANDTURNLEFTHAND.,.MIDDLE.,0.03,0.04,",
              "=IFCDOORLININGPROPERTIES.*,0.06,0.08,.*,-0.01,",
              "=IFCDOORPANELPROPERTIES.*,0.045,.SWINGING.,1.,.LEFT.,"}) {
            const std::regex record(pattern);
            EXPECT_EQ(std::distance(std::sregex_iterator(written.begin(), written.end(), record), {}), 1) << pattern;
        }
    }
    EXPECT_EQ(countEntities("third.ifc"), countEntities("second.ifc"));
}

TEST_F(RoundTripTest, KeepsDoorsWithoutABody) {
    std::string text = readText(inSourceTree("examples/cottage.ifc"));
    const std::string door = "'Front door',$,$,#121,#122,";
    ASSERT_NE(text.find(door), text.npos);
    text.replace(text.find(door), door.size(), "'Front door',$,$,#121,$,");
    std::ofstream(folder / "first.ifc") << text;
    for (const auto& [from, to] : {std::pair{"first.ifc", "second.ifc"}, {"second.ifc", "third.ifc"}}) {
        SCOPED_TRACE(to);
        EXPECT_EQ(run(std::string("export ") + from + " " + to).exitCode, 0);
        expectValid(folder / to);
        EXPECT_EQ(countEntities(to)["IFCDOOR"], 1);
    }
    EXPECT_EQ(countEntities("third.ifc"), countEntities("second.ifc"));
}

// The second chair has the shape of the first, enlarged by a fifth.
TEST_F(RoundTripTest, KeepsChairsOfOneTypeInTwoSizes) {
    std::ofstream(folder / "first.ifc") << stepFile(kOneStorey + R"(
#14=IFCRELCONTAINEDINSPATIALSTRUCTURE('0000000000000000000006',$,$,$,(#20,#21),#11);
#20=IFCFURNISHINGELEMENT('0000000000000000000007',$,'Chair',$,$,#50,#70,$);
#21=IFCFURNISHINGELEMENT('0000000000000000000008',$,'Throne',$,$,#50,#80,$);
#30=IFCFURNITURETYPE('0000000000000000000009',$,'Seat',$,$,$,(#74),$,$,.SITE.);
#31=IFCRELDEFINESBYTYPE('000000000000000000000A',$,$,$,(#20,#21),#30);
#50=IFCLOCALPLACEMENT($,#4);
#60=IFCEXTRUDEDAREASOLID(#62,#4,#6,0.45);
#62=IFCRECTANGLEPROFILEDEF(.AREA.,$,#63,0.5,0.4);
#63=IFCAXIS2PLACEMENT2D(#64,$);
#64=IFCCARTESIANPOINT((0.,0.));
#70=IFCPRODUCTDEFINITIONSHAPE($,$,(#71));
#71=IFCSHAPEREPRESENTATION(#7,'Body','MappedRepresentation',(#72));
#72=IFCMAPPEDITEM(#74,#73);
#73=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,1.,$);
#74=IFCREPRESENTATIONMAP(#4,#75);
#75=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60));
#80=IFCPRODUCTDEFINITIONSHAPE($,$,(#81));
#81=IFCSHAPEREPRESENTATION(#7,'Body','MappedRepresentation',(#82));
#82=IFCMAPPEDITEM(#74,#83);
#83=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,1.2,$);
)");
    for (const auto& [from, to] : {std::pair{"first.ifc", "second.ifc"}, {"second.ifc", "third.ifc"}}) {
        SCOPED_TRACE(to);
        ASSERT_EQ(run(std::string("export ") + from + " " + to).exitCode, 0);
        expectValid(folder / to);
    }
    EXPECT_EQ(countEntities("third.ifc"), countEntities("second.ifc"));
}

// A rotated grandstand: a row of 14 seats, each made of 80 boxes and turned further than the one before. Half of them
// are red, and the last one is mirrored. This many solids are imported as shared geometry instead of editable solids.
TEST_F(RoundTripTest, WritesRepeatedShapesOnce) {
    constexpr int kBoxes = 80, kSeats = 14;
    std::ostringstream records;
    std::string boxReferences, seatReferences;
    records << std::fixed;
    const auto addTo = [](std::string& list, int number) {
        list += (list.empty() ? "#" : ",#") + std::to_string(number);
    };
    for (int i = 0, firstNumber = 1000; i < kBoxes; ++i, firstNumber += 3) {
        records << '#' << firstNumber << "=IFCCARTESIANPOINT((" << i * 0.0625 << ",0.,0.));\n#" << firstNumber + 1
                << "=IFCAXIS2PLACEMENT3D(#" << firstNumber << ",$,$);\n#" << firstNumber + 2
                << "=IFCEXTRUDEDAREASOLID(#20,#" << firstNumber + 1 << ",#7,0.5);\n";
        addTo(boxReferences, firstNumber + 2);
    }
    for (int i = 0, firstNumber = 2000; i < kSeats; ++i, firstNumber += 4) {
        const bool isMirrored = i == kSeats - 1;
        records << '#' << firstNumber << "=IFCCARTESIANPOINT((" << i * 10 << ".,2.,1.));\n#" << firstNumber + 1
                << "=IFCDIRECTION((" << std::cos(i * 0.1) << ',' << std::sin(i * 0.1) << ",0.));\n#" << firstNumber + 2
                << "=IFCCARTESIANTRANSFORMATIONOPERATOR3D(#" << firstNumber + 1 << (isMirrored ? ",#24" : ",$") << ",#"
                << firstNumber << ",$,#7);\n#" << firstNumber + 3 << "=IFCMAPPEDITEM(#30,#" << firstNumber + 2
                << ");\n";
        if (i >= kSeats / 2) records << '#' << 3000 + i << "=IFCSTYLEDITEM(#" << firstNumber + 3 << ",(#38),$);\n";
        addTo(seatReferences, firstNumber + 3);
    }
    std::ofstream(folder / "first.ifc") << projectFile(fillIn(R"(
#20=IFCRECTANGLEPROFILEDEF(.AREA.,$,#21,0.03125,0.25);
#21=IFCAXIS2PLACEMENT2D(#22,$);
#22=IFCCARTESIANPOINT((0.,1.));
#23=IFCDIRECTION((0.6,0.8,0.));
#24=IFCDIRECTION((0.,-1.,0.));
#25=IFCAXIS2PLACEMENT3D(#22,#7,#23);
#26=IFCLOCALPLACEMENT($,#25);
#30=IFCREPRESENTATIONMAP(#4,#31);
#31=IFCSHAPEREPRESENTATION(#2,'Body','SweptSolid',(%));
#32=IFCSHAPEREPRESENTATION(#2,'Body','MappedRepresentation',(%));
#33=IFCPRODUCTDEFINITIONSHAPE($,$,(#32));
#34=IFCBUILDINGELEMENTPROXY('0000000000000000000007',$,'Stand',$,$,#26,#33,$,$);
#35=IFCBUILDING('0000000000000000000002',$,'B',$,$,#8,$,$,.ELEMENT.,$,$,$);
#36=IFCRELAGGREGATES('0000000000000000000004',$,$,$,#1,(#35));
#37=IFCRELCONTAINEDINSPATIALSTRUCTURE('0000000000000000000006',$,$,$,(#34),#35);
#38=IFCPRESENTATIONSTYLEASSIGNMENT((#39));
#39=IFCSURFACESTYLE('Red',.BOTH.,(#40));
#40=IFCSURFACESTYLERENDERING(#41,0.,$,$,$,$,$,$,.FLAT.);
#41=IFCCOLOURRGB($,1.,0.,0.);
)",
                                                              boxReferences, seatReferences) +
                                                       records.str());
    for (const auto& [from, to] : {std::pair{"first.ifc", "second.ifc"}, {"second.ifc", "third.ifc"}}) {
        SCOPED_TRACE(to);
        ASSERT_EQ(run(std::string("export ") + from + " " + to).exitCode, 0);
        expectValid(folder / to);
        EXPECT_EQ(listProducts(to), listProducts("first.ifc"));
        // A grey seat, a red one, and its mirror image.
        EXPECT_EQ(countEntities(to)["IFCEXTRUDEDAREASOLID"], 3 * kBoxes);
        EXPECT_EQ(countEntities(to)["IFCMAPPEDITEM"], kSeats + 1);    // the stand itself is a mapped item, too
    }
}

}    // namespace
