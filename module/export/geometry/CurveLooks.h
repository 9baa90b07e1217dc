// Drawings by how their lines look: a file gives colour and dashes to a whole set of curves.
//
//   for (const auto& [lineStyle, curves] : sortCurvesByLook(*element.getGRep())) { … }
#pragma once

#include <map>

#include "host/document/display/GGroup.h"
#include "module/export/styles/ItemStyles.h"

// The curves that plans show of the graphics, each in its place and in their order. Those without a line
// style have the id -1.
std::map<ElementId, GRep> sortCurvesByLook(const GNode& graphics);

// An IfcAnnotationFillArea that looks so. The outline comes first, and has to be there; holes that aren't are left out.
IFCAnyHandle createFilledArea(ExportSession& session, std::vector<IFCAnyHandle> boundaries, const ItemStyle& look);

// One for each filled face that plans show, such as the crown of a tree, with its pattern and colour.
void createFilledAreas(ExportSession& session, const GNode& graphics, const Trf& toDrawing,
                       std::set<IFCAnyHandle>& items);
