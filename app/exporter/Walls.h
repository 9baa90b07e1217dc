#pragma once

#include "app/exporter/Output.h"
#include "host/elements/shells/VWall.h"

class IFCAPIProductWrapper;
struct ProductScope;

// Returns the wall's coordinate system in the file. The origin is at the foot of the wall, where the location line
// starts in the file, and x follows this line, because IFC stacks the layers of a wall along y.
Trf getWallFrame(const VWall& wall);
// Returns whether the location line is reversed in the file, as clockwise arcs are.
bool isLineReversedInFile(const VWall& wall);

// Adds the layers or materials of the wall's type. A wall that isn't an IfcWallStandardCase gets the materials that its
// file names instead, if there are any and the type wasn't changed since.
void addLayers(Output& output, const VWall& wall, const IFCAnyHandle& product, const ProductScope& scope,
               IFCAPIProductWrapper& wrapper);

// Writes the joints between walls. Call this once all walls are written.
void relateJoinedWalls(Output& output);
