// Which of many boxes come near each other, without a look at every pair: ten thousand holes in a plate
// have fifty million.
#pragma once

#include <functional>
#include <span>
#include <utility>
#include <vector>

#include "host/geometry/curves/BBox.h"

// Each pair once, by place, the smaller one first.
void forEachNearPair(std::span<const BBox> boxes, double tolerance, const std::function<void(int, int)>& look);
// The same as a list, which is long where all are in one place.
std::vector<std::pair<int, int>> findNearPairs(std::span<const BBox> boxes, double tolerance = kVertexTolerance);
