// Groups the curves of drawings by line style, because each set of curves in a file has one style. Also creates filled
// areas.
//
//   for (const auto& [lineStyle, curves] : groupCurvesByStyle(*element.getGRep())) { … }
#pragma once

#include <map>

#include "host/document/display/GGroup.h"
#include "module/export/styles/ItemStyles.h"

// Returns the curves of the graphics that plans show, by line style and in their order. The id is -1 for those without
// a style. Unbounded lines and curves without length are left out.
std::map<ElementId, GRep> groupCurvesByStyle(const GNode& graphics);

// Creates an IfcAnnotationFillArea. The outline comes first; without it, the result is empty. Empty holes are left out.
IFCAnyHandle createFilledArea(ExportSession& session, std::vector<IFCAnyHandle> boundaries, const ItemStyle& style);

// Adds an area to the items for each flat, filled face that plans show, such as the crown of a tree.
void createFilledAreas(ExportSession& session, const GNode& graphics, const Trf& toDrawing,
                       std::set<IFCAnyHandle>& items);
