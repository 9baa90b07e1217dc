// Holes that belong to the drawing of a wall, floor or roof itself, and the notches of an elevation. All of them are written as openings.
#pragma once

#include "module/export/products/HostCuts.h"

std::vector<WrittenCut> readDrawnHoles(const HostObj& host);
