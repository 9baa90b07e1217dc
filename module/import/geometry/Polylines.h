// Polygons as drawn by people and rounded by programs.
#pragma once

#include "host/base/Arr.h"
#include "host/shapes/Surface.h"

// Turns the sides that nearly follow an axis, or a multiple of 15 degrees, exactly there, and the corners with them.
// The points lie in the plane and differ from their neighbours; without the repeated first one when the polygon is
// closed.
void snapPolygonDirections(const Plane& plane, Arr<XYZ>& points, bool isClosed);
