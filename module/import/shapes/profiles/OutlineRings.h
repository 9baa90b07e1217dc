// Outlines that touch or cross themselves, but mean an area: drawn too far and back again, round a hole that a slit
// leads to, from one corner into the next room, or with a knot that nobody sees.
#pragma once

#include <span>
#include <vector>

#include "host/geometry/curves/Surface.h"

// The corners of an outline, and then those of its holes.
using OutlineArea = std::vector<std::vector<XYZ>>;

// What a ring of points in the plane encloses. It comes without the repeated first point and runs counter-clockwise, on
// the whole. `isUntangled` tells whether that took more than leaving out ways that lead nowhere and knots that nobody
// sees. Fails when much of the ring runs the other way round, as in a bow tie: nobody knows what that was meant to be.
Err findOutlineAreas(const Plane& plane, std::vector<XYZ> ring, std::vector<OutlineArea>& areas, bool& isUntangled);

// What the rings cover together. Each lies in the plane and runs counter-clockwise.
std::vector<OutlineArea> findCoveredAreas(const Plane& plane, std::span<const std::vector<XYZ>> rings);
