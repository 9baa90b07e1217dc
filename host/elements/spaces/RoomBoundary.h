// The outline of a room, from what stands around it.
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "host/geometry/curves/Surface.h"

class CurveLoop;
using PlanOutline = std::vector<UV>;

PlanOutline toPlan(const CurveLoop& loop);
std::vector<PlanOutline> toPlan(const std::vector<CurveLoop>& loops);
std::vector<CurveLoop> toLoops(const std::vector<PlanOutline>& area, double height);
double getReach(const PlanOutline& outline, UV point);             // to its farthest corner
bool isInArea(std::span<const PlanOutline> area, UV point);        // all outlines but the first are holes

// The free area around a point between the footprints of walls, which may overlap each other. The first outline goes
// around it counter-clockwise, the others clockwise around what stands free in it. Fails when the point lies in a
// footprint or there is a way out.
Err findFreeArea(std::span<const PlanOutline> footprints, UV point, std::vector<PlanOutline>& area);

// The sides of all outlines cut the plane into pieces, and a point in each tells what that is worth for its size; 0 parts it off. Of the areas
// that hang together it is the best one, with the outlines as above. Fails when all is worth nothing.
Err findBestArea(std::span<const PlanOutline> outlines, const std::function<double(UV)>& getWorth, std::vector<PlanOutline>& area);

// Lines are outlines of two points, and footprints as well.
std::vector<PlanOutline> toLines(const PlanOutline& outline);
// Where a room's outline runs along no wall. Such a side reaches on so far behind the room's corners, for the walls there may move.
std::vector<PlanOutline> findOpenSides(const PlanOutline& outline, std::span<const PlanOutline> walls, double behind);

// Lines across all gaps between walls, up to a width.
std::vector<PlanOutline> findGaps(std::span<const PlanOutline> walls, double width);

bool areSame(const PlanOutline& a, const PlanOutline& b);
bool areBeside(const PlanOutline& a, const PlanOutline& b);    // or one in the other
UV findNearest(const PlanOutline& outline, UV point);          // on its sides
double getDistance(const PlanOutline& outline, UV point);      // 0 for one within
