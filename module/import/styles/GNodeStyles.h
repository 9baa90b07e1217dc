// Gives looks to shapes that were drawn.
#pragma once

#include "host/shapes/GNode.h"

// Faces and meshes get the material, and they, their edges and all curves the line style, where they have none. -1 changes
// nothing. Groups hand both on.
void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material);
