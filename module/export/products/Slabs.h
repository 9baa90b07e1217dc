// Floors, ceilings and roofs as other programs can change them: extrusions of their outlines, without holes. The holes
// become openings (Openings.h).
#pragma once

#include <span>
#include <vector>

#include "IFCExportBodyParams.h"
#include "IFCTmpTrfSetter.h"
#include "host/elements/shells/HostObj.h"

// What a slab was drawn as, in feet.
struct SlabExtrusion {
    std::vector<std::vector<CurveLoop>> parts;    // an outline with its holes each, all in the plane
    Plane plane;
    XYZ direction;        // of the extrusion, which needn't be at right angles
    double length = 0;    // along the direction
    double depth = 0;     // at right angles to the plane
};
// Fails for what isn't made from a sketch, and for what has no thickness.
Err getSlabExtrusionData(const HostObj& host, SlabExtrusion& slab);

struct WrittenSlabPart {
    CurveLoop outline;
    IFCAnyHandle placement, shape;    // IfcLocalPlacement, IfcProductDefinitionShape
    IFCExportBodyParams measures;
};
// A part for each outline. The placement moves to the slab, so that the numbers there are small, and the frame follows
// it: it must be a fresh one, and is to end before anything else is written that doesn't belong to the slab. Fails, and
// leaves no entity, when a part can't be made. A transaction is needed.
Err exportSlabParts(ExportSession& session, const HostObj& host, const SlabExtrusion& slab,
                    const IFCAnyHandle& placement, IFCTmpTrfSetter& frame, std::vector<WrittenSlabPart>& parts);
