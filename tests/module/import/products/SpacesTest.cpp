// Spaces of a file, which become rooms.
#include "host/base/Resources.h"
#include "host/spaces/RoomElem.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

class Spaces : public ProductFile {
protected:
    // The block #60 is 4 x 0.2 x 2.5 m.
    const RoomElem* importSpace(const std::string& names, const std::string& solid, const std::string& more = "") {
        document.reset();
        importProducts("#100=IFCSPACE('space',$," + names + ",#50,#101,$,.ELEMENT.,.INTERNAL.,$);" + body(101, solid) + more, "#100");
        return dynamic_cast<const RoomElem*>(find("space"));
    }
    static AString text(const RoomElem& room, ElementId parameter) { return room.getParameterValue(parameter)->asString(); }
};

TEST_F(Spaces, BecomeRoomsWithTheirFinishes) {
    const RoomElem* room = importSpace("'0.03','For guests',$", "#60",
        "#110=IFCRELDEFINESBYPROPERTIES('d',$,$,$,(#100),#111);#111=IFCPROPERTYSET('s',$,'Pset_SpaceCommon',$,(#112,#113));"
        "#112=IFCPROPERTYSINGLEVALUE('FloorCovering',$,IFCLABEL('Oak'),$);#113=IFCPROPERTYSINGLEVALUE('WallCovering',$,IFCREAL(2.),$);");
    ASSERT_TRUE(room);
    EXPECT_EQ(room->getName(), AString::loadString(IDS_ROOM));
    EXPECT_EQ(text(*room, ROOM_NUMBER), "0.03");
    EXPECT_EQ(text(*room, ALL_MODEL_INSTANCE_COMMENTS), "For guests");
    EXPECT_EQ(text(*room, ROOM_FINISH_FLOOR), "Oak");
    EXPECT_EQ(text(*room, ROOM_FINISH_WALL), "");
    EXPECT_NEAR(measure(*room).volume, 2, 1e-6);
    EXPECT_TRUE(room->contains(room->getPoint3d() + XYZ(0, 0, 1)));
}

// 2 x 3 x 2.5 m. Half the floor would make half a room.
TEST_F(Spaces, OfTrianglesStandOnTheirWholeFloor) {
    constexpr int kSides[6][4] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 4, 6, 2}, {1, 3, 7, 5}};
    const auto at = [](int number) { return "#" + std::to_string(number); };
    std::string data, faces;
    for (int i = 0; i < 8; ++i)
        data += at(200 + i) + "=IFCCARTESIANPOINT((" + (i & 1 ? "2." : "0.") + "," + (i & 2 ? "3." : "0.") + "," + (i & 4 ? "2.5" : "0.") + "));";
    for (int i = 0; i < 12; ++i) {
        const int face = 210 + 3 * i, *side = kSides[i / 2], half = i % 2;
        faces += (i ? "," : "") + at(face);
        data += at(face) + "=IFCFACE((" + at(face + 1) + "));" + at(face + 1) + "=IFCFACEOUTERBOUND(" + at(face + 2) + ",.T.);" + at(face + 2) +
                "=IFCPOLYLOOP((" + at(200 + side[0]) + "," + at(200 + side[1 + half]) + "," + at(200 + side[2 + half]) + "));";
    }
    const std::string openOnOneSide = faces.substr(0, faces.rfind(','));
    for (const std::string& shell : {faces, openOnOneSide}) {
        const RoomElem* room = importSpace("$,$,$", "#130", "#130=IFCFACETEDBREP(#131);#131=IFCCLOSEDSHELL((" + shell + "));" + data);
        ASSERT_TRUE(room);
        EXPECT_NEAR(measure(*room).volume, 15, 1e-6);
        EXPECT_THAT(warnings(), ::testing::IsEmpty());
    }
}

// The floor of 4 x 0.2 m falls by 3 in 5, and so does the height of 2.5 m.
TEST_F(Spaces, ThatLeanAreSeenFromAbove) {
    const RoomElem* room = importSpace("$,$,$", "#130", "#130=IFCEXTRUDEDAREASOLID(#62,#131,#6,2.5);#131=IFCAXIS2PLACEMENT3D(#5,#132,$);#132=IFCDIRECTION((0.6,0.,0.8));");
    ASSERT_TRUE(room);
    EXPECT_NEAR(measure(*room).volume, 4 * 0.8 * 0.2 * 2.5 * 0.8, 1e-6);
}

// One that lies on its side has no outline on the ground. None is imported as anything else.
TEST_F(Spaces, WithoutAnOutlineAreLeftOut) {
    const std::string onItsSide = "#130=IFCEXTRUDEDAREASOLID(#62,#131,#6,2.5);#131=IFCAXIS2PLACEMENT3D(#5,#132,$);#132=IFCDIRECTION((0.,1.,0.));";
    struct Case { std::string shape, more; };
    for (const Case& c : {Case{"#101", body(101, "#130") + onItsSide}, {"$", ""}}) {
        SCOPED_TRACE(c.shape);
        document.reset();
        importProducts("#100=IFCSPACE('space',$,$,$,$,#50," + c.shape + ",$,.ELEMENT.,.INTERNAL.,$);" + c.more, "#100");
        EXPECT_FALSE(find("space"));
        EXPECT_THAT(warnings(), ::testing::Contains(::testing::EndsWith("#100")));
    }
}

}  // namespace
