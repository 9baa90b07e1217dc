// Many programs write slabs, walls and openings by their faces. These functions find those that are prisms, perhaps
// with holes through their sides, so that users can edit them.
#pragma once

#include "host/base/ItfGenericError.h"

class Geometry;
struct IFCImportData;

bool acceptsFacetedPrisms(IFCImportData* target);
// Adds the solid to the record as a prism. Returns false, and adds nothing, if that isn't possible, for example because
// the faces differ in material.
bool canImportAsExtrusion(const Geometry& solid, int stepId, IFCImportData* target);
