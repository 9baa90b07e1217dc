// The plan symbols of doors, such as open leaves with their swings, or arrows in the sliding direction.
#pragma once

#include <span>

#include "module/import/openings/DoorWindowElementCreator.h"

// Returns the symbol of a door that opens towards y. The opening is centred at x = 0, the wall at y = 0. Returns
// nothing for an operation without a symbol, and for a hinged double door if the file doesn't describe both leaves.
std::vector<std::unique_ptr<GCurve>> createDoorSymbolicLines(const AString& operationType,
                                                             std::span<const DoorPanel> panels, double width,
                                                             double wallWidth);
