// Doors and windows of which a file gives only the measures. A window is a frame in its hole, a sash in that, and glass; a
// door is a leaf that fills the hole.
#pragma once

#include "module/import/creation/DoorWindowElementCreator.h"

// There is no body when the file says too little, or when the hole is no single prism.
void addMeasuredBody(DoorWindowData& product);
