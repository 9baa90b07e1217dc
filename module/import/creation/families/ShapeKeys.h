// What shapes have in common when products share a family.
#pragma once

#include "module/import/creation/families/FamilyKey.h"
#include "module/import/shapes/ProductShape.h"

// What tells solids from others, their look included. The height of a column that may be stretched doesn't count.
void addSolidsTo(FamilyKey& key, const IFCImportManyExtrusionData& solids, bool canStretch);
// The same for solids that aren't extruded, and for what is left of others after cuts.
void addGraphicsTo(FamilyKey& key, const GGroup& graphics);
void addDrawingsTo(FamilyKey& key, std::span<const ProductDrawing> drawings);
