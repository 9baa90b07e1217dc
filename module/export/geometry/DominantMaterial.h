// Which material stands for a whole body, as an item of a file has one look.
//
//   const MaterialScope material(session.getCurrentExporter(), getDominantMaterialId(*solid));
//   setStyleForRepresentationItem(session, {}, brep);
//
// -1 is none.
#pragma once

#include "module/export/geometry/ElementShape.h"

// That of most faces.
ElementId getDominantMaterialId(const Geometry& solid);
// The one that all solids and meshes share. Those without a material before the first that has one don't count, nor do any
// such meshes.
ElementId getCommonMaterialId(const ElementShape& shape);

// What is written meanwhile has that material; with none, it keeps the element's.
class MaterialScope {
public:
    MaterialScope(Exporter& exporter, ElementId material) : exporter_(exporter), before_(exporter.materialId) {
        if (material.isValid()) exporter.materialId = material;
    }
    ~MaterialScope() { exporter_.materialId = before_; }
    MaterialScope(const MaterialScope&) = delete;
    MaterialScope& operator=(const MaterialScope&) = delete;

private:
    Exporter& exporter_;
    const ElementId before_;
};
