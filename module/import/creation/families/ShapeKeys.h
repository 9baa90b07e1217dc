// Adds to a family key what products must have in common to share the family.
#pragma once

#include "module/import/creation/families/FamilyKey.h"
#include "module/import/shapes/ProductShape.h"

// Adds the geometry and materials of extruded solids, but not the height of a column that can be stretched.
void addSolidsTo(FamilyKey& key, const IFCImportManyExtrusionData& solids, bool canStretch);
// Adds the geometry, materials and line styles of graphics.
void addGraphicsTo(FamilyKey& key, const GGroup& graphics);
void addDrawingsTo(FamilyKey& key, std::span<const ProductDrawing> drawings);
