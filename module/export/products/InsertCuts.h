// The hole that a door or window makes in its wall by itself.
#pragma once

#include <optional>

#include "host/elements/shells/HostObj.h"

// One outline, or several side by side, as of a door with a light beside it. Nothing for holes of other shapes, which the wall makes.
std::optional<HostCut> getDoorWindowCutoutLoop(const HostObj& host, ElementId insert);
