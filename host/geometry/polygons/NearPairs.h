// Finds pairs of boxes that are near each other without comparing all: ten thousand holes make fifty million pairs.
#pragma once

#include <functional>
#include <span>
#include <utility>
#include <vector>

#include "host/geometry/curves/BBox.h"

// Calls `action` once for each pair of boxes that overlap within the tolerance, with the smaller index first.
void forEachNearPair(std::span<const BBox> boxes, double tolerance, const std::function<void(int, int)>& action);
// Returns the pairs as a list, which is long if all boxes overlap.
std::vector<std::pair<int, int>> findNearPairs(std::span<const BBox> boxes, double tolerance = kVertexTolerance);
