// Joins of imported walls. Joining the walls during the import doesn't change their shapes.
#include "host/document/model/Transaction.h"
#include "host/elements/shells/VWall.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

class WallJoins : public ProductFile {
protected:
    // Writes a wall with the given axis and outline, placed at 10 m along x.
    static std::string wall(int number, const std::string& axis, const std::string& outline) {
        const auto reference = [&](int i) { return "#" + std::to_string(number + i); };
        std::string text = numberRecords(number, fillIn(R"(
@0=IFCWALLSTANDARDCASE('%',$,$,$,$,#50,@1,$);
@1=IFCPRODUCTDEFINITIONSHAPE($,$,(@2,@3));
@2=IFCSHAPEREPRESENTATION(#7,'Axis','Curve2D',(@4));
@3=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(@5));
@5=IFCEXTRUDEDAREASOLID(@6,#4,#6,2.5);
@6=IFCARBITRARYCLOSEDPROFILEDEF(.AREA.,$,@7);
@8=IFCRELASSOCIATESMATERIAL('m',$,$,$,(@0),#90);)",
                                                        std::to_string(number)));
        int next = 10;
        for (const auto& [curve, points] : {std::pair(reference(4), axis), {reference(7), outline}}) {
            std::string numbers, point;
            for (std::istringstream all(points); all >> point;) {
                text += reference(next) + "=IFCCARTESIANPOINT((" + point + "));";
                numbers += (numbers.empty() ? "" : ",") + reference(next++);
            }
            text +=
                curve + "=IFCPOLYLINE((" + numbers + (curve == reference(7) ? "," + reference(next - 4) : "") + "));";
        }
        return text + "#90=IFCMATERIAL('Stone');";
    }
};

// Four walls around a room of 3.8 x 2.8 m, the eastern one moved by a metre and back.
TEST_F(WallJoins, AdjustWallsAndRoomsWhenOneMoves) {
    importProducts(wall(100, "0.,0. 4.,0.", "-0.1,-0.1 4.1,-0.1 4.1,0.1 -0.1,0.1") +
                       wall(200, "4.,0. 4.,3.", "4.1,0.1 4.1,2.9 3.9,2.9 3.9,0.1") +
                       wall(300, "4.,3. 0.,3.", "-0.1,2.9 4.1,2.9 4.1,3.1 -0.1,3.1") +
                       wall(400, "0.,3. 0.,0.", "0.1,0.1 0.1,2.9 -0.1,2.9 -0.1,0.1") +
                       "#500=IFCSPACE('room',$,$,$,$,#50,#501,$,.ELEMENT.,.INTERNAL.,$);" + body(501, "#510") + R"(
#510=IFCEXTRUDEDAREASOLID(#511,#4,#6,2.5);
#511=IFCRECTANGLEPROFILEDEF(.AREA.,$,#512,3.8,2.8);
#512=IFCAXIS2PLACEMENT2D(#513,$);
#513=IFCCARTESIANPOINT((2.,1.5));)",
                   "#100,#200,#300,#400,#500");
    const auto getVolumes = [&] {
        std::vector<double> volumes;
        for (const char* id : {"100", "200", "300", "400", "room"}) volumes.push_back(measure(*find(id)).volume);
        return volumes;
    };
    const std::vector<double> before = getVolumes();
    {
        const Transaction transaction(*document);
        VWall& east = *document->getElementAs<VWall>(find("200")->getId());
        std::unique_ptr<GCurve> line = east.getCurve()->copy();
        line->move({1 / 0.3048, 0, 0});
        ASSERT_EQ(east.setCurve(std::move(line)), 0);
        const std::vector<double> moved = getVolumes();
        EXPECT_NEAR(moved[0] + moved[1] + moved[2] + moved[3], 2 * (5 + 3) * 0.2 * 2.5, 1e-6);
        EXPECT_NEAR(moved[4], 4.8 * 2.8 * 2.5, 1e-6);
    }
    EXPECT_EQ(getVolumes(), before);
}

TEST_F(WallJoins, AreThoseOfTheFile) {
    // The end of the first wall forms a corner with the second wall, and its start with the third.
    const std::string thirdWall = wall(400, "0.,0. 0.,3.", "0.1,0.1 0.1,3. -0.1,3. -0.1,0.1");
    const std::string firstWall = wall(100, "0.,0. 4.,0.", "0.,-0.1 4.1,-0.1 4.1,0.1 0.,0.1"),
                      firstMitred = wall(100, "0.,0. 4.,0.", "0.,-0.1 4.1,-0.1 3.9,0.1 0.,0.1");
    const std::string secondWall = wall(200, "4.,0. 4.,3.", "4.1,0.1 4.1,3. 3.9,3. 3.9,0.1"),
                      secondMitred = wall(200, "4.,0. 4.,3.", "4.1,-0.1 4.1,3. 3.9,3. 3.9,0.1"),
                      secondReversed = wall(200, "4.,3. 4.,0.", "4.1,0.1 4.1,3. 3.9,3. 3.9,0.1");
    const auto connect = [](const char* firstEnd, const char* secondEnd, const std::string& geometry = "$") {
        return std::string("#300=IFCRELCONNECTSPATHELEMENTS('c',$,$,$,") + geometry + ",#100,#200,(),(),." + secondEnd +
               ".,." + firstEnd + ".);";
    };
    struct Case {
        const char* name;
        std::string data;
        int firstEnd, secondEnd;
        WallJoinType type;
    };
    const Case cases[] = {
        {"square", firstWall + secondWall + connect("ATEND", "ATSTART"), 1, 0, WallJoinType::Butt},
        {"drawn down", firstWall + secondReversed + connect("ATEND", "ATEND"), 1, 1, WallJoinType::Butt},
        {"mitred", firstMitred + secondMitred + connect("ATEND", "ATSTART", "#310") + R"(
#310=IFCCONNECTIONCURVEGEOMETRY(#311,$);
#311=IFCPOLYLINE((#312,#313));
#312=IFCCARTESIANPOINT((4.1,-0.1));
#313=IFCCARTESIANPOINT((3.9,0.1));)",
         1, 0, WallJoinType::Mitre},
        {"not told", firstWall + secondWall, 1, 0, WallJoinType::Butt},
        {"not told how", firstWall + secondWall + connect("NOTDEFINED", "NOTDEFINED"), 1, 0, WallJoinType::Butt},
        {"told wrongly", firstWall + secondWall + connect("ATSTART", "ATSTART"), 1, 0, WallJoinType::Butt},
        {"along a path", firstWall + secondWall + connect("ATPATH", "ATSTART"), -1, 0, WallJoinType::Butt},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        importProducts(c.data + thirdWall, "#100,#200,#400");
        const auto *first = dynamic_cast<const VWall*>(find("100")), *second = dynamic_cast<const VWall*>(find("200"));
        ASSERT_TRUE(first && second);
        const WallJoin& join = second->getJoin(c.secondEnd);
        EXPECT_EQ(join.type, c.type);
        EXPECT_THAT(join.ends, ::testing::UnorderedElementsAre(WallEnd{first->getId(), c.firstEnd},
                                                               WallEnd{second->getId(), c.secondEnd}));
        if (c.firstEnd >= 0) {
            EXPECT_EQ(first->getJoin(c.firstEnd).ends, join.ends);
        }
        EXPECT_EQ(first->getJoin(0).isEmpty(), c.data.find("IFCRELCONNECTS") != std::string::npos)
            << "a file with connections is expected to list all corners";
        const bool isMitred = c.type == WallJoinType::Mitre;
        EXPECT_TRUE(isMitred || c.firstEnd < 0 || join.ends.front().wallId == first->getId())
            << "the first wall runs through";
        EXPECT_NEAR(measure(*first).volume, (isMitred ? 4 : 4.1) * 0.2 * 2.5, 1e-6);
        EXPECT_NEAR(measure(*second).volume, (isMitred ? 3 : 2.9) * 0.2 * 2.5, 1e-6);
    }
}

// The file connects only the first two walls. The partition that ends at the first one is joined as well, but not the
// wall of the next house.
TEST_F(WallJoins, JoinPartitionsThatTheFileDoesntConnect) {
    importProducts(wall(100, "0.,0. 4.,0.", "0.,-0.1 4.1,-0.1 4.1,0.1 0.,0.1") +
                       wall(200, "4.,0. 4.,3.", "4.1,0.1 4.1,3. 3.9,3. 3.9,0.1") +
                       wall(300, "2.,0.1 2.,3.", "2.1,0.1 2.1,3. 1.9,3. 1.9,0.1") +
                       wall(400, "-4.,0. 0.,0.", "-4.,-0.1 0.,-0.1 0.,0.1 -4.,0.1") +
                       "#500=IFCRELCONNECTSPATHELEMENTS('c',$,$,$,$,#100,#200,(),(),.ATSTART.,.ATEND.);",
                   "#100,#200,#300,#400");
    const auto findWall = [&](const char* id) { return dynamic_cast<const VWall*>(find(id)); };
    EXPECT_THAT(findWall("300")->getWallsAtControlJoin(0),
                ::testing::ElementsAre(WallEnd{findWall("100")->getId(), -1}));
    EXPECT_THAT(findWall("100")->getWallsAtControlJoin(1),
                ::testing::ElementsAre(WallEnd{findWall("200")->getId(), 0}));
    EXPECT_TRUE(findWall("400")->getJoin(1).isEmpty());
}

}    // namespace
