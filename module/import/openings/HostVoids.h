// Holes of any shape in walls, floors and roofs, cut by solids of a family.
#pragma once

#include "host/base/ElementId.h"
#include "host/base/ItfGenericError.h"

class Family;
class HostObj;
struct ProductShape;

// Cuts all solids of the shape out of the host, as one opening; none when there is nothing to cut. Users can
// edit the voids of plain extruded solids that they could draw.
Err cutElementWithVoids(HostObj& host, Family& family, ProductShape shape, ElementId& opening);
