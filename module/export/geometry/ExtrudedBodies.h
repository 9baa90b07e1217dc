// Bodies that consist of extrusions: most of a building.
#pragma once

#include "module/export/geometry/ElementShape.h"
#include "module/export/session/ExportSession.h"

class IFCExportBodyParams;

// An extruded solid for each solid of the shape. Fails, and leaves no entity, when one of them is no extrusion or the shape has
// meshes.
//
// The measures, which may be null, say which directions to try. Those of a single solid are handed out, with the openings through
// its sides, which aren't in the solid then: without measures, such a solid is no extrusion.
Err exportExtrusions(ExportSession& session, const ElementShape& shape, IFCExportBodyParams* measures,
                     crs::Set<IFCAnyHandle>& solids);
