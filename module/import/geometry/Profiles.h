// The cross-sections of swept solids.
//
//   Arr<CurveLoop> loops;
//   if (Err err = processIFCProfileDef(area, normal, importer, loops)) return err;
//
// Profiles drawn by curves have a row in Profiles.cpp, those given by their sizes in ProfileShapes.cpp.
#pragma once

#include "ImporterIFC.h"
#include "host/shapes/CurveLoop.h"
#include "module/import/geometry/ImportData.h"

// Appends the outer boundary and then its holes, where the transforms on the importer's stack put them. About the
// normal the first runs counter-clockwise and the holes clockwise. Composite profiles are refused: each of their parts
// is swept alone.
//
// kOpenProfile when a boundary doesn't close; the loops are there all the same, for those who can use them. After any
// other failure nothing is appended.
Err processIFCProfileDef(const IFCAnyHandle& profile, const XYZ& normal, ImporterIFC& importer, Arr<CurveLoop>& loops);

// Two opposite corners of a rectangle along the axes of the document, however its file describes it. Not valid for any
// other loop.
IFCRectangularProfileDefSubData getRectangle(const CurveLoop& loop);
