// Built-in sample buildings, for users and tests. All sizes are in feet.
//
//   std::unique_ptr<ADocument> project = createNewProject();
//   SampleBuilding building(*project);
#pragma once

#include "host/elements/circulation/Stairs.h"
#include "host/elements/project/SampleFamilies.h"
#include "host/elements/shells/CurtainElements.h"
#include "host/elements/shells/Slabs.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/spaces/RoomElem.h"

// A house of two storeys:
//
//     y 20 ┌──────────┬─────────────────┐      outer walls: 1 thick, 30 x 20 between their middles
//          │          │                 │      partition:   0.5 thick, with its middle at x = 12, downstairs only
//          │  Study   D     Living      │      D  doors of 3 x 7
//          │          │                 │      W  windows of 4 x 4, 3 above the floor, in both storeys
//      y 0 └──W───────┴────D─────W──────┘      downstairs, the walls reach to the upper level; upstairs they are 8 high
//          x 0        12               30
struct SampleHouse {
    explicit SampleHouse(ADocument& document);

    ADocument& document;
    Level& ground = document.add(std::make_unique<Level>("Ground", 0));
    Level& upper = document.add(std::make_unique<Level>("Upper", 10));

    ElementId plaster = addMaterial("Plaster"), wool = addMaterial("Mineral wool"), brick = addMaterial("Brick");
    BasicWallType& outerType = addType<BasicWallType>(
        "Brick wall", {{0.1, Finish1, plaster}, {0.4, Insulation, wool}, {0.5, Structure, brick}});
    BasicWallType& innerType = addType<BasicWallType>("Partition", {{0.5, Structure, brick}});
    FloorAttributes& floorType = addType<FloorAttributes>("Floor", {{1, Structure, brick}});
    RoofAttributes& roofType = addType<RoofAttributes>("Roof", {{0.6, Structure, wool}});
    FamilySymbol& door = addDoorOrWindowFamily(document, OST_Doors, 3, 7);
    FamilySymbol& window = addDoorOrWindowFamily(document, OST_Windows, 4, 4);
    TableFamily table{document};

    // The outer walls run clockwise, so that their first layer is outside: west, north, east, south.
    std::vector<VWall*> groundWalls = addOuterWalls(ground, 10), upperWalls = addOuterWalls(upper, 8);
    VWall& partition = addWall({12, 0, 0}, {12, 20, 0}, innerType, ground, 10);
    FamilyInstance &frontDoor = insert(door, *groundWalls[3], 18, 0), &innerDoor = insert(door, partition, 10, 0);
    std::vector<FamilyInstance*> windows{&insert(window, *groundWalls[3], 4, 3),
                                         &insert(window, *groundWalls[3], 25, 3), &insert(window, *upperWalls[3], 4, 3),
                                         &insert(window, *upperWalls[3], 25, 3)};

    Floor& groundFloor = addSlab<Floor>(floorType, ground, 0, {rectangle({-0.5, -0.5, 0}, 31, 21)});
    Floor& upperFloor = addSlab<Floor>(
        floorType, upper, 0, {rectangle({0.5, 0.5, 0}, 29, 19), rectangle({20, 5, 0}, 3, 10)});    // with a stairwell
    ProfileRoof& roof = addSlab<ProfileRoof>(roofType, upper, 8, {rectangle({-1.5, -1.5, 0}, 33, 23)});

    RoomElem &study = addRoom("Study", {5, 5}), &living = addRoom("Living", {20, 5});
    FamilyInstance& desk = FamilyInstance::create(document, table.symbol, Trf::translation({2, 15, 0}), ground.getId());
    FamilyInstance& diningTable = FamilyInstance::create(
        document, table.symbol, Trf({0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {25, 10, 0}), ground.getId());

protected:
    using enum MaterialFunctionAssignment;

    ElementId addMaterial(const char* name);
    template <class Type>
    Type& addType(const char* name, std::vector<CompoundStructureLayer> layers) {
        Type& type = document.add(std::make_unique<Type>(0));
        type.setName(name);
        type.setCompoundStructure(CompoundStructure(std::move(layers)));
        return type;
    }
    VWall& addWall(const XYZ& from, const XYZ& to, const HostObjAttr& type, const Level& level, double height);
    std::vector<VWall*> addOuterWalls(const Level& level, double height);
    // `position` is the coordinate along the wall: x or y, depending on its direction. `sill` is the height above the
    // wall's foot.
    FamilyInstance& insert(const FamilySymbol& symbol, const VWall& wall, double position, double sill);
    static CurveLoop rectangle(const XYZ& corner, double width, double depth);
    template <class Kind>
    Kind& addSlab(const HostObjAttr& type, const Level& level, double levelOffset, std::vector<CurveLoop> loops) {
        Sketch* sketch = createSketchForCurveLoops(document, loops);
        Kind& slab = document.add(std::make_unique<Kind>(type.getId(), sketch->getId(), level.getId(), levelOffset));
        sketch->setUserId(slab.getId());
        return slab;
    }
    RoomElem& addRoom(const char* name, UV point);
};

// The sample house, with elements of many other kinds in and around it.
struct SampleBuilding : SampleHouse {
    explicit SampleBuilding(ADocument& document);

    Level& top = document.add(std::make_unique<Level>("Top", 20));

    // East of the house: stairs that are 30 ft high, with stringers, and two runs in each storey. At the door: a ramp
    // of two runs, which rises by one foot.
    Stairs_Legacy& stairs = addStairs();
    Stairs_Legacy& ramp = addRamp();

    // West of the house: a barn of 20 x 20 whose ridge runs north at x = -16. Its eastern roof is in two parts, the
    // second with an opening of 2 x 2. Its gables end at the roof.
    ProfileRoof &westRoof = addSlope(-26, {rectangle({-27, -1, 0}, 11, 22)}),
                &eastRoof = addSlope(-6, {rectangle({-16, -1, 0}, 11, 10.5), rectangle({-16, 10.5, 0}, 11, 10.5),
                                          rectangle({-12, 15, 0}, 2, 2)});
    std::vector<VWall*> gables{&addGable(0), &addGable(20)};

    // North of the house: four panes between posts, which are 8 high and 5 apart.
    CurtainElement& veranda = addVeranda();

    // Farther north: a garden wall that is built in place, 1 thick and 3 high, and half as thick up to 6, with a window
    // of 4 x 4.
    FamilyInstance& gardenWall = addGardenWall();

    // South of the house: a railing with a baluster every foot.
    BaseRailing& railing = addRailing();

private:
    Stairs_Legacy& addStairs();
    Stairs_Legacy& addRamp();
    ProfileRoof& addSlope(double eavesX, std::vector<CurveLoop> loops);
    VWall& addGable(double y);
    CurtainElement& addVeranda();
    FamilyInstance& addGardenWall();
    BaseRailing& addRailing();
    FamilyInstance& place(Family& family, const Trf& trf);
    void addStructure();
    void addFurniture();
    void addEquipment();
    void addSiteAndGrids();
    void addGrooveAndOpening();
    void addPlan();
};
