// Which material stands for a whole body, as an item of a file has one look.
//
//   const auto material = writeWithMaterial(session, getDominantMaterialId(*solid));
//   setStyleForRepresentationItem(session, {}, brep);
//
// -1 is none.
#pragma once

#include "module/export/geometry/ElementShape.h"

// That of most faces.
ElementId getDominantMaterialId(const Geometry& solid);
// The one that all solids and meshes share. Those without a material before the first that has one don't count, nor do
// any such meshes.
ElementId getCommonMaterialId(const ElementShape& shape);
