// Chooses one material for a whole body, as an item in a file has one style.
//
//   const auto material = overrideMaterial(session, getDominantMaterialId(*solid));
//   setStyleForRepresentationItem(session, {}, brep);
//
// -1 means none.
#pragma once

#include "module/export/geometry/ElementShape.h"

// Returns the material of most faces.
ElementId getDominantMaterialId(const Geometry& solid);
// Returns the material that all solids and meshes share. Meshes without one are ignored; solids without one only until
// a material is found.
ElementId getCommonMaterialId(const ElementShape& shape);
