// Divides a floor among its rooms, by the rules at the top of RoomOutline.cpp.
//
//   const RoomClaim rooms[] = {{.point = {5, 5}}, {.point = {15, 5}}};
//   std::vector<RoomShare> shares;
//   if (Err err = shareFloor(plan, rooms, shares)) return err;
#pragma once

#include "host/elements/spaces/FloorPlan.h"

struct RoomClaim {
    UV point;
    PlanArea outline;             // from its file; empty if a user drew the room, or if it contains other rooms
    bool keepsOutline = false;    // then the room needs no share of the floor
    // Only set if the room can't keep its outline: the walls and lines that were near it in its file. Leaves out those
    // that were deleted since, or whose corners have all moved relative to the room.
    std::vector<RoomBound> boundsInFile = {};
};

BoxTree makeBoxTree(std::span<const RoomClaim> rooms);    // the bounding box of each room's outline

struct RoomShare {
    PlanArea area;              // may be empty
    bool isEnclosed = false;    // walls and lines separate the room from the outside and from all others
};

// Returns each room's share, which is empty for rooms that keep their outline. Fails if FloorMesh::build fails.
Err shareFloor(const FloorPlan& plan, std::span<const RoomClaim> rooms, std::vector<RoomShare>& shares);
