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
// Returns the material that all solids and meshes share, or -1. For solids, the most frequent material of the faces
// counts. Meshes without a material are ignored, and so are solids without one that come before the first material.
ElementId getCommonMaterialId(const ElementShape& shape);
