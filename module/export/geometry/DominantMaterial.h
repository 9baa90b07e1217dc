// Chooses one material for a whole body, as an item in a file has one style.
//
//   const auto materialScope = overrideMaterial(session, getDominantMaterialId(*solid));
//   setStyleForRepresentationItem(session, {}, brep);
//
// Both functions return -1 if there is no such material.
#pragma once

#include "module/export/geometry/ElementShape.h"

// Returns the most frequent material of the faces.
ElementId getDominantMaterialId(const Geometry& solid);
// Returns the material that all solids and meshes share. For solids, the most frequent material of the faces counts. If
// some parts have no material, the result may be that of the others, or -1.
ElementId getCommonMaterialId(const ElementShape& shape);
