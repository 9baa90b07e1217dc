// Divides a floor among its rooms, by the rule in RoomOutline.cpp.
//
//   std::vector<RoomShare> shares;
//   if (Err err = shareFloor(bounds, {{.point = {5, 5}}, {.point = {15, 5}}}, shares)) return err;
#pragma once

#include "host/elements/spaces/PlanOutline.h"
#include "host/geometry/polygons/BoxTree.h"

// A wall, or a line between rooms. One that was moved is listed twice, at its old and its new place.
struct FloorBound {
    PlanOutline now;            // empty if it is gone
    PlanOutline then;           // at the import of the rooms; empty if it is newer
    PlanOutline middle = {};    // the centre line of a wall that is gone
};

struct RoomClaim {
    UV point;
    PlanArea outline;                      // from its file; empty if the room was drawn here
    bool isKept = false;                   // nothing has changed there, so no other room can have it
    std::vector<FloorBound> walls = {};    // at the outline, and still in line with their place in the file
};

BoxTree findBoxes(std::span<const RoomClaim> rooms);    // of their outlines

struct RoomShare {
    PlanArea area;              // empty if no place is left for the room
    bool isEnclosed = false;    // by walls and lines, without another room
};

// Rooms that keep their outline get an empty share.
Err shareFloor(std::vector<FloorBound> bounds, std::span<const RoomClaim> rooms, std::vector<RoomShare>& shares);
