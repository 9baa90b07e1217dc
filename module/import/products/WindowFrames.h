// Windows of which a file gives only the measures: a frame in the hole, a sash in it, and glass.
#pragma once

#include "module/import/creation/DoorWindowElementCreator.h"

// Builds the body from the measures. It has none when the file says too little, or when the hole is no single prism.
void addWindowFrame(DoorWindowData& window);
