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

// --- beams and columns: prisms whose ends may be cut off obliquely ---
struct Bar {
    std::vector<CurveLoop> section;    // seen along it
    XYZ start, end;                    // of the line through its middle
    double length = 0;                 // of a beam from tip to tip: that much has to be ordered
};
// Nothing for shapes of several solids, and for those that are no such prism.
std::optional<Bar> findBar(const ElementShape& shape, IFCExportType kind);

// All pieces of a column are measured along the same line, so that together they are as long as the whole.
void measureBar(const Bar& bar, const IFCRange& heights, double linearScale, IFCExportBodyParams& measures);
