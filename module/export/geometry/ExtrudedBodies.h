// Writes bodies as extruded solids if possible, and measures them for quantities.
#pragma once

#include "module/export/geometry/Bodies.h"

// Writes an extruded solid for each solid of the shape. Fails, and leaves no entity, if extrusions aren't wanted, if a
// solid isn't an extrusion, or if the shape has meshes or no solids.
//
// The measures may be null, and can restrict the directions to try. If the shape is a single solid, they receive its
// dimensions, and any openings that weren't written. Beams, columns, members and ramps are measured even if they aren't
// extrusions.
Err exportExtrusions(ExportSession& session, const ElementShape& shape, const BodyOptions& options,
                     IFCExportBodyParams* measures, std::set<IFCAnyHandle>& solids);

// --- beams and columns: prisms whose ends may be oblique ---
struct Bar {
    std::vector<CurveLoop> section;    // seen along the bar
    XYZ start, end;                    // of the centre line
    double length = 0;                 // of a column along its longest side, otherwise from tip to tip
};
// Measures a beam or column. Returns nothing if the shape doesn't have exactly one solid, or if the solid isn't a
// straight prism.
std::optional<Bar> findBar(const ElementShape& shape, IFCExportType kind);

// Measures the part of a bar between two heights, in feet. The part has the same share of the length as of the height,
// so that the lengths of all parts add up. A horizontal bar is measured as a whole.
void measureBar(const Bar& bar, const IFCRange& heights, double fileUnitsPerFoot, IFCExportBodyParams& measures);
