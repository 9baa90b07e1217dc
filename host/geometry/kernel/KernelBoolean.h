// Booleans of solids with curved faces. For host/geometry itself.
#pragma once

#include <chrono>

#include "host/geometry/solids/Solids.h"

// What a building is made of takes milliseconds; outlines that cross themselves with huge arcs may take minutes.
inline constexpr std::chrono::milliseconds kLongestBoolean{5000};

// Changes nothing when it fails.
Err combineByKernel(Geometry& first, const Geometry& second, BooleanType type, std::chrono::milliseconds limit = kLongestBoolean);

// Takes out tools that lie apart from each other, all at once.
Err cutAllByKernel(Geometry& solid, std::span<const Geometry* const> tools);
