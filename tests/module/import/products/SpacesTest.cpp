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

// One that lies on its side has no outline on the ground. It isn't imported as anything else.
TEST_F(Spaces, WithoutAnOutlineAreLeftOut) {
    EXPECT_FALSE(importSpace("$,$,$", "#130", "#130=IFCEXTRUDEDAREASOLID(#62,#131,#6,2.5);#131=IFCAXIS2PLACEMENT3D(#5,#132,$);#132=IFCDIRECTION((0.,1.,0.));"));
    EXPECT_FALSE(find("space"));
    EXPECT_THAT(warnings(), ::testing::Contains(::testing::EndsWith("#100")));
}

}  // namespace
