// Holes that belong to the drawing of a wall, floor or roof itself, and the notches of an elevation. They are written as openings.
#pragma once

#include "host/elements/shells/HostObj.h"

std::vector<HostCut> readDrawnHoles(const HostObj& host);
