// Booleans by the solid kernel, mostly of solids with curved faces. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Solids.h"

// The default limit for the computing time of a cut. Ordinary cuts take far less, but self-intersecting outlines with
// huge arcs can take minutes.
inline constexpr std::chrono::milliseconds kDefaultTimeLimit{1000};

// Replaces the first solid by the result. Changes nothing if it fails. Several tools must lie apart, and are applied
// together. Inside cutInParallel, it may throw to postpone the cut.
Err combineByKernel(Geometry& first, std::span<const Geometry* const> tools, BooleanType type,
                    std::chrono::milliseconds limit = kDefaultTimeLimit);
