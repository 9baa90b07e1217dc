// A house of two storeys, made as a user would make it. All sizes are in feet:
//
//     y 20 ┌──────────┬─────────────────┐      outer walls: 1 thick, their middles on 30 x 20
//          │          │                 │      partition:   0.5 thick, with its middle at x = 12, downstairs only
//          │  Study   D     Living      │      D  doors of 3 x 7
//          │          │                 │      W  windows of 4 x 4, 3 above the floor, in both storeys
//      y 0 └──W───────┴────D─────W──────┘      downstairs, the walls reach to the upper level; upstairs they are 8 high
//          x 0        12               30
#pragma once

#include "host/document/model/StyleSettings.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/spaces/RoomElem.h"
#include "tests/host/elements/components/Samples.h"

struct SmallBuilding {
    std::unique_ptr<ADocument> project = createNewProject();
    ADocument& document = *project;
    Level& ground = document.add(std::make_unique<Level>("Ground", 0));
    Level& upper = document.add(std::make_unique<Level>("Upper", 10));

    ElementId plaster = addMaterial("Plaster"), wool = addMaterial("Mineral wool"), brick = addMaterial("Brick");
    BasicWallType& outerType = addType<BasicWallType>("Brick wall", {{0.1, Finish1, plaster}, {0.4, Insulation, wool}, {0.5, Structure, brick}});
    BasicWallType& innerType = addType<BasicWallType>("Partition", {{0.5, Structure, brick}});
    FloorAttributes& floorType = addType<FloorAttributes>("Floor", {{1, Structure, brick}});
    RoofAttributes& roofType = addType<RoofAttributes>("Roof", {{0.6, Structure, wool}});
    FamilySymbol& door = addInsert(document, OST_Doors, 3, 7);
    FamilySymbol& window = addInsert(document, OST_Windows, 4, 4);
    TableFamily table{document};

    // Clockwise, which puts their first layer outside: west, north, east, south.
    std::vector<VWall*> groundWalls = addOuterWalls(ground, 10), upperWalls = addOuterWalls(upper, 8);
    VWall& partition = addWall({12, 0, 0}, {12, 20, 0}, innerType, ground, 10);
    FamilyInstance &frontDoor = insert(door, *groundWalls[3], 18, 0), &innerDoor = insert(door, partition, 10, 0);
    std::vector<FamilyInstance*> windows{&insert(window, *groundWalls[3], 4, 3), &insert(window, *groundWalls[3], 25, 3),
                                         &insert(window, *upperWalls[3], 4, 3), &insert(window, *upperWalls[3], 25, 3)};

    Floor& groundFloor = addSlab<Floor>(floorType, ground, 0, {rectangle({-0.5, -0.5, 0}, 31, 21)});
    Floor& upperFloor = addSlab<Floor>(floorType, upper, 0, {rectangle({0.5, 0.5, 0}, 29, 19), rectangle({20, 5, 0}, 3, 10)});    // with stairwell
    ProfileRoof& roof = addSlab<ProfileRoof>(roofType, upper, 8, {rectangle({-1.5, -1.5, 0}, 33, 23)});

    RoomElem &study = addRoom("Study", {5, 5}), &living = addRoom("Living", {20, 5});
    FamilyInstance& desk = FamilyInstance::create(document, table.symbol, Trf::translation({2, 15, 0}), ground.getId());
    FamilyInstance& dinner = FamilyInstance::create(document, table.symbol, Trf({0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {25, 10, 0}), ground.getId());

    SmallBuilding() {
        for (VWall* wall : groundWalls) wall->setTopLevelId(upper.getId());
        DocumentJoinHandler(document).forceAutojoin();
        for (const auto& walls : {groundWalls, upperWalls})
            for (const VWall* wall : walls) EXPECT_EQ(trySetControlJoinType(document, {wall->getId(), 0}, WallJoinType::Mitre), 0);
    }

private:
    using enum MaterialFunctionAssignment;

    ElementId addMaterial(const char* name) { return document.getStyleSettingsForWrite()->getMaterialTableForWrite()->add({.name = name}); }

    template <class Type>
    Type& addType(const char* name, std::vector<CompoundStructureLayer> layers) {
        Type& type = document.add(std::make_unique<Type>(0));
        type.setName(name);
        type.setCompoundStructure(CompoundStructure(std::move(layers)));
        return type;
    }

    VWall& addWall(const XYZ& from, const XYZ& to, const HostObjAttr& type, const Level& level, double height) {
        return *makeNewWall(document, std::make_unique<GLine>(from, to), type.getId(), level.getId(), height);
    }
    std::vector<VWall*> addOuterWalls(const Level& level, double height) {
        const double z = level.getElevation();
        const XYZ corners[] = {{0, 0, z}, {0, 20, z}, {30, 20, z}, {30, 0, z}};
        std::vector<VWall*> walls;
        for (int i = 0; i < 4; ++i) walls.push_back(&addWall(corners[i], corners[(i + 1) % 4], outerType, level, height));
        return walls;
    }

    // So far along the x or y axis, and so high above the wall's foot.
    FamilyInstance& insert(const FamilySymbol& symbol, const VWall& wall, double place, double sill) {
        const GCurve& line = *wall.getCurve_();
        const XYZ along = line.evaluate(0, true).tangent, up{0, 0, 1};
        XYZ at = line.getEnd(0);
        (std::abs(along.x) > std::abs(along.y) ? at.x : at.y) = place;
        FamilyInstance& instance = FamilyInstance::create(document, symbol, Trf(along, vecCross(up, along), up, at + up * sill), wall.getAssocLevelId());
        EXPECT_EQ(instance.setHostId(wall.getId()), 0);
        return instance;
    }

    static CurveLoop rectangle(const XYZ& at, double width, double depth) {
        return CurveLoop::polygon({at, at + XYZ(width, 0, 0), at + XYZ(width, depth, 0), at + XYZ(0, depth, 0)});
    }
    template <class Kind>
    Kind& addSlab(const HostObjAttr& type, const Level& level, double offset, std::vector<CurveLoop> loops) {
        Sketch* sketch = createSketchForCurveLoops(document, loops);
        Kind& slab = document.add(std::make_unique<Kind>(type.getId(), sketch->getId(), level.getId(), offset));
        sketch->setUserId(slab.getId());
        return slab;
    }

    RoomElem& addRoom(const char* name, UV point) {
        RoomElem& room = document.add(std::make_unique<RoomElem>(ground.getId(), name, ""));
        room.setPoint(point);
        return room;
    }
};
