// Bodies that consist of extrusions: most of a building.
#pragma once

#include "module/export/geometry/Bodies.h"

// An extruded solid for each solid of the shape. Fails, and leaves no entity, when none is wanted, one of them is no
// extrusion or the shape has meshes.
//
// The measures, which may be null, say which directions to try. A single solid is tried along its natural way before,
// and its measures are handed out, and those of a beam or column that gets faces as well. If openings are to be
// separated, it may have holes through its sides: they aren't in the solid then but in the measures.
Err exportExtrusions(ExportSession& session, const ElementShape& shape, const BodyOptions& options,
                     IFCExportBodyParams* measures, std::set<IFCAnyHandle>& solids);

// A beam or column between two levels that cut it obliquely. It is as long there as its section fills it, so that all
// pieces together are as long as the whole. Measures of a piece that has a section already stay as they are.
void measurePiece(const ElementShape& shape, IFCExportType kind, double linearScale, IFCExportBodyParams& measures);
