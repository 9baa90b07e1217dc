#pragma once

#include "app/exporter/Output.h"
#include "host/elements/shells/VWall.h"

class IFCAPIProductWrapper;
struct ProductScope;

// Along the line as it is written, from where the body begins: files count the layers of a wall across its x axis.
Trf getWallFrame(const VWall& wall);
// Arcs and ellipses go out as they run counterclockwise.
bool isWrittenBackwards(const VWall& wall);

// Files from elsewhere may name a plain material instead, which holds until a user changes the wall's type.
void addLayers(Output& output, const VWall& wall, const IFCAnyHandle& product, const ProductScope& scope,
               IFCAPIProductWrapper& wrapper);

// Once all are written.
void relateJoinedWalls(Output& output);
