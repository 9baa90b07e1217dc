// Gives looks to shapes that were drawn.
#pragma once

#include <functional>
#include <map>

#include "host/document/display/GGroup.h"
#include "host/geometry/solids/Geometry.h"

// What instances show, before and after it was painted in one way. Who paints many in that way keeps it, so that equal
// ones stay one shape.
struct PaintedSymbol {
    std::unique_ptr<GNode> original;    // an instance of it, which keeps it where it is
    std::shared_ptr<const GRep> painted;
};
using PaintedSymbols = std::map<const GRep*, PaintedSymbol>;

// Faces and meshes get the material, and they, their edges and all curves the line style, where they have none. -1
// changes nothing. Groups and instances hand both on.
void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material);
void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material, PaintedSymbols& symbols);

// Each material of a face or mesh gives way to what `choose` makes of it.
void replaceMaterials(GNode& node, const std::function<ElementId(ElementId)>& choose);

// What a tool cuts out of a body looks like the body, unless the tool has a look of its own.
void setLooksOfTool(Geometry& tool, const Geometry& body);
