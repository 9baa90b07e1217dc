// Gives looks to shapes that were drawn.
#pragma once

#include <functional>

#include "host/geometry/solids/Geometry.h"

// Faces and meshes get the material, and they, their edges and all curves the line style, where they have none. -1 changes
// nothing. Groups and instances hand both on.
void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material);

// Each material of a face or mesh gives way to what `choose` makes of it.
void replaceMaterials(GNode& node, const std::function<ElementId(ElementId)>& choose);

// What a tool cuts out of a body looks like the body, unless the tool has a look of its own.
void setLooksOfTool(Geometry& tool, const Geometry& body);
