// Writes floors, ceilings and roofs so that other programs can edit them: as extrusions of outlines without holes. The
// holes become openings (Openings.h).
#pragma once

#include <span>
#include <vector>

#include "IFCExportBodyParams.h"
#include "IFCTmpTrfSetter.h"
#include "host/elements/shells/HostObj.h"

// How a slab was drawn, in feet.
struct SlabExtrusion {
    std::vector<std::vector<CurveLoop>> parts;    // each an outline with its holes, all in the plane
    Plane plane;
    XYZ direction;        // of the extrusion, which may be oblique
    double length = 0;    // along the direction
    double depth = 0;     // perpendicular to the plane
};
// Reads how a host was drawn. Fails if it isn't an extrusion, or has no thickness.
Err getSlabExtrusionData(const HostObj& host, SlabExtrusion& slab);

struct WrittenSlabPart {
    CurveLoop outline;
    IFCAnyHandle placement, shape;    // IfcLocalPlacement, IfcProductDefinitionShape
    IFCExportBodyParams measures;
};
// Writes a part for each outline. In plan, their placements are near the slab, to keep coordinates small. `frame` must
// be new, and must be destroyed before anything outside the slab is written. Fails if a part can't be written, and
// leaves no entity.
Err exportSlabParts(ExportSession& session, const HostObj& host, const SlabExtrusion& slab,
                    const IFCAnyHandle& placement, IFCTmpTrfSetter& frame, std::vector<WrittenSlabPart>& parts);
