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
// Returns the material that all solids and meshes share. Meshes without a material are ignored. A solid without one is
// only ignored if nothing before it has a material.
ElementId getCommonMaterialId(const ElementShape& shape);
