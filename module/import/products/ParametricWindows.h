// Builds windows for which a file only gives dimensions: a frame in the opening, a sash in the frame, and glass. Doors
// like that are only drawn in plans.
#pragma once

#include "module/import/openings/DoorWindowElementCreator.h"

// Adds the body of a window. Adds nothing if the dimensions of the frame are missing or the opening isn't a single
// prism.
void createWindowParameterGeometry(DoorWindowData& window);
