// Finds the natural direction of a solid: a slab's thickness, a column's height, a beam's length. It depends on the
// kind of element, because a box could be extruded along any of its edges.
#pragma once

#include <optional>

#include "host/geometry/solids/Geometry.h"
#include "module/common/ExportTypes.h"

struct NaturalDirection {
    XYZ direction;
    const Face* face = nullptr;    // for flat solids: the largest face, which the direction is normal to
    bool isCurved = false;         // for curved beams: the direction leads from one end to the other
};

// Returns nothing for kinds without a typical direction, and for solids without one, such as a ramp that doesn't rise.
std::optional<NaturalDirection> findNaturalDirection(const Geometry& solid, IFCExportType kind);

// Returns the direction through a flat solid, such as a slab or a wall. It never points downwards. Returns nothing if
// no face is planar.
std::optional<NaturalDirection> findDirectionThrough(const Geometry& solid);

// Returns the slope in degrees: for columns from the vertical, for everything else from the horizontal. Returns 0 for
// all vertical elements.
double getSlope(const XYZ& direction, IFCExportType kind);
