// The outline of a room, from what stands around it.
#pragma once

#include <span>
#include <vector>

#include "host/geometry/curves/Surface.h"

using PlanOutline = std::vector<UV>;

// The free area around a point between the footprints of walls, which may overlap each other. The first outline goes
// around it counter-clockwise, the others clockwise around what stands free in it. Fails when the point lies in a
// footprint or there is a way out.
Err findFreeArea(std::span<const PlanOutline> footprints, UV point, std::vector<PlanOutline>& area);

// Lines are outlines of two points, and footprints as well.
std::vector<PlanOutline> toLines(const PlanOutline& outline);
// Where a room's outline runs along no wall. Such a side reaches on so far behind the room's corners, for the walls there may move.
std::vector<PlanOutline> findOpenSides(const PlanOutline& outline, std::span<const PlanOutline> walls, double behind);

// Lines across all gaps between walls, up to a width.
std::vector<PlanOutline> findGaps(std::span<const PlanOutline> walls, double width);

UV findNearest(const PlanOutline& outline, UV point);        // on its sides
double getDistance(const PlanOutline& outline, UV point);    // 0 for one within
