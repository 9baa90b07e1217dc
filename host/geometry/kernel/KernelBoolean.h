// Booleans of solids with curved faces. For host/geometry itself.
#pragma once

#include "host/geometry/solids/Solids.h"

// Of computing. What a building is made of takes milliseconds; outlines that cross themselves with huge arcs
// may take minutes.
inline constexpr std::chrono::milliseconds kLongestCut{1000};

// Changes nothing when it fails. Several tools lie apart from each other, and go together.
Err combineByKernel(Geometry& first, std::span<const Geometry* const> tools, BooleanType type,
                    std::chrono::milliseconds limit = kLongestCut);
