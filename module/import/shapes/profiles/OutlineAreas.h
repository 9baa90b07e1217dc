// Finds the areas of outlines that touch or cross themselves: those with spikes, with a slit that leads to a hole, with
// parts that meet in a corner, or with knots too small to see. Also computes the union of several outlines.
#pragma once

#include <span>
#include <vector>

#include "host/geometry/curves/Surface.h"

// The corners of an outline, and then those of its holes.
using OutlineArea = std::vector<std::vector<XYZ>>;

// Finds the areas that a ring of points encloses when it is projected onto the plane. The ring doesn't repeat its first
// point, and runs mostly counter-clockwise about the normal. `wasVisiblyChanged` returns whether the areas may look
// different from the ring. Fails if the ring encloses nothing, or if its meaning is unclear, as for a bow tie, one half
// of which runs clockwise.
Err findOutlineAreas(const Plane& plane, std::vector<XYZ> ring, std::vector<OutlineArea>& areas,
                     bool& wasVisiblyChanged);

// Returns the union of the rings, or nothing if it can't be computed. Each must lie in the plane and run
// counter-clockwise.
std::vector<OutlineArea> findCoveredAreas(const Plane& plane, std::span<const std::vector<XYZ>> rings);
