// Windows of which a file gives only the measures: a frame in the hole, a sash in that, and glass. Doors of that kind
// are drawn in plans alone.
#pragma once

#include "module/import/openings/DoorWindowElementCreator.h"

// Adds the body of a window. There is none when the file says too little, or when the hole is no single prism.
void createWindowParameterGeometry(DoorWindowData& window);
