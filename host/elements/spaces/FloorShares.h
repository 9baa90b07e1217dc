// How the rooms of a floor share it, as the rule in RoomOutline.cpp has it.
//
//   std::vector<RoomShare> shares;
//   if (Err err = shareFloor(bounds, {{.point = {5, 5}}, {.point = {15, 5}}}, shares)) return err;
#pragma once

#include "host/elements/spaces/PlanOutline.h"
#include "host/geometry/polygons/BoxTree.h"

// A wall, or a line between rooms. One that was moved is there twice: where it was, and where it is.
struct FloorBound {
    PlanOutline now;            // none when it is gone
    PlanOutline then;           // when the rooms' file came; none for what has come since
    PlanOutline middle = {};    // of a wall that is gone
};

struct RoomClaim {
    UV point;
    PlanArea outline;                      // from its file; none when it was drawn here
    bool isKept = false;                   // nothing has changed there: others find the outline taken
    std::vector<FloorBound> walls = {};    // at the outline, and still in line with where its file had them beside it
};

BoxTree findBoxes(std::span<const RoomClaim> rooms);    // of their outlines

struct RoomShare {
    PlanArea area;              // empty for a room that is nowhere
    bool isEnclosed = false;    // by walls and lines, and alone there
};

// Those of rooms that keep their outline stay empty.
Err shareFloor(std::vector<FloorBound> bounds, std::span<const RoomClaim> rooms, std::vector<RoomShare>& shares);
