// Many programs write slabs, walls and openings by their faces. Users can edit them all the same when they are prisms,
// with holes through their sides at most.
#pragma once

#include "host/base/ItfGenericError.h"

class Geometry;
struct IFCImportData;

// Whether the record takes one.
bool acceptsPrismsOfFaces(IFCImportData* target);
// Adds it to a record, and is true then. False, with nothing added, for other solids, and for one whose faces look
// different: an extrusion has one look.
bool canImportAsExtrusion(const Geometry& solid, int stepId, IFCImportData* target);
