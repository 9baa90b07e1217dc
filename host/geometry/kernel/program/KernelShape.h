// Our solids as the solid kernel knows them, and back. The kernel's headers compile slowly: only the files named
// Kernel* include them.
#pragma once

#include <functional>
#include <vector>

#include <TopoDS_Face.hxx>
#include <TopoDS_Shape.hxx>

#include "host/geometry/solids/Geometry.h"

// A face of ours and the kernel's face made of it.
struct KernelFace {
    const Face* source = nullptr;
    TopoDS_Face face;
    bool isTurned = false;    // the normals of the two surfaces point to opposite sides
};

// One solid for each connected piece. Null when a curve or a surface has no counterpart.
TopoDS_Shape writeKernelShape(const Geometry& solid, std::vector<KernelFace>& faces);

// `findSource` says which face of ours a face came from, or null: surfaces and history are taken from there. Fails, and
// leaves the geometry as it was, when a face has none.
Err readKernelShape(const TopoDS_Shape& shape, const std::function<const KernelFace*(const TopoDS_Face&)>& findSource,
                    Geometry& solid);
