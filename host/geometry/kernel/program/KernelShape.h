// Converts solids to shapes of the solid kernel, and back. Only files named Kernel* include the kernel's headers, which
// compile slowly.
#pragma once

#include <functional>
#include <vector>

#include <TopoDS_Face.hxx>
#include <TopoDS_Shape.hxx>

#include "host/geometry/solids/Geometry.h"

// A face of a solid, and the kernel's face made from it.
struct KernelFace {
    const Face* source = nullptr;
    TopoDS_Face face;
    bool hasOppositeNormal = false;    // the surfaces of `source` and `face` have opposite normals
};

// Converts a solid, and appends its faces to `faces`. Returns a null shape if a face can't be converted.
TopoDS_Shape writeKernelShape(const Geometry& solid, std::vector<KernelFace>& faces);

// Converts a shape back. `findSource` returns the face that a face of the shape came from, or null. Appearance and
// history are copied from there, and so are curved surfaces. Fails, and leaves `solid` unchanged, if a face has no
// source.
Err readKernelShape(const TopoDS_Shape& shape, const std::function<const KernelFace*(const TopoDS_Face&)>& findSource,
                    Geometry& solid);
