// How a door is drawn in plan: its open leaves with their swings, or arrows for the way that it slides.
#pragma once

#include <span>

#include "module/import/openings/DoorWindowElementCreator.h"

// The opening lies around x = 0, the wall around y = 0, and the door opens towards y. Nothing for an operation that has
// no symbol, and for two leaves of which the file doesn't know both.
std::vector<std::unique_ptr<GCurve>> createDoorSymbolicLines(const AString& operationType,
                                                             std::span<const DoorPanel> panels, double width,
                                                             double wallWidth);
