// Many programs write slabs, walls and openings by their faces. These functions find those that are prisms, perhaps
// with holes through their sides, so that users can edit them.
#pragma once

#include "host/base/ItfGenericError.h"

class Geometry;
struct IFCImportData;

bool acceptsFacetedPrisms(IFCImportData* target);
// Adds the solid to the record, and returns true, if the record accepts prisms and this is one, with at most a thousand
// faces, all of one material. Otherwise adds nothing.
bool canImportAsExtrusion(const Geometry& solid, int stepId, IFCImportData* target);
