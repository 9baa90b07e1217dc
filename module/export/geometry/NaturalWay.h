// Which way a solid runs, as people would say: a slab through its thickness, a column upwards, a beam along its length.
// A box is an extrusion along each of its sides, and only one of them is its length.
#pragma once

#include <optional>

#include "host/geometry/solids/Geometry.h"
#include "module/common/ExportTypes.h"

struct NaturalWay {
    XYZ way;
    const Face* face = nullptr;    // of what is flat: the largest, which the way goes through
    bool isBent = false;           // then it leads from one end to the other
};

// Nothing for kinds that run any way, and for what shows none, as round columns do.
std::optional<NaturalWay> findNaturalWay(const Geometry& solid, IFCExportType kind);

// Of something flat, such as a slab or a wall.
std::optional<NaturalWay> findWayThrough(const Geometry& solid);

// In degrees: of columns against the vertical, of everything else against the horizontal. What stands has none.
double getSlope(const XYZ& way, IFCExportType kind);
