// Gives materials and line styles to graphics.
#pragma once

#include <functional>
#include <map>

#include "host/document/display/GGroup.h"
#include "host/geometry/solids/Geometry.h"

// The shared graphics of an instance, before and after they got a style. Callers that give many nodes the same style
// keep a map of these, so that equal instances still share graphics.
struct StyledSymbol {
    std::unique_ptr<GNode> original;    // keeps the graphics alive, whose address is the key of the map
    std::shared_ptr<const GRep> styled;
};
using StyledSymbols = std::map<const GRep*, StyledSymbol>;

// Sets the material of faces and meshes, and the line style of faces, edges, meshes and curves, unless they have one.
// -1 changes nothing. Groups and instances pass both on to their contents.
void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material);
void setGStyleAndMatIdForGNode(GNode& node, ElementId gStyle, ElementId material, StyledSymbols& symbols);

// Replaces the material of each face and mesh by what `getReplacement` returns for it.
void replaceMaterials(GNode& node, const std::function<ElementId(ElementId)>& getReplacement);

// Gives a tool the body's material and line style where it has none, so that the cut faces match.
void copyStyleToTool(Geometry& tool, const Geometry& body);
