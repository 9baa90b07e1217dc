// From the representation of a product to shapes. Each of its items goes to the reader for its kind, which draws it or
// fills a record with it:
//
//   Geometry solids;
//   GGroup curves;
//   Err err = processIFCRepresentation(body, importer, {.geometry = &solids, .group = &curves});
//
//   IFCImportCurveData axis(false);
//   Err err = processIFCRepresentation(axisRepresentation, importer, {.record = &axis});
//
// The placement of the product must be on the importer's stack; see IFCImportTrfScope.h.
#pragma once

#include <span>

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/shapes/XYZ.h"

class GGroup;
class Geometry;
class IFCImportData;
class ImporterIFC;
struct ProductImportOptions;

// Where shapes go. What is null is not wanted.
struct ShapeTarget {
    Geometry* geometry = nullptr;                  // solids and faces
    GGroup* group = nullptr;                       // curves, meshes and texts
    IFCImportData* record = nullptr;               // what to know instead of to draw
    ProductImportOptions* options = nullptr;       // of the product, if there is one
    bool noMeshForLargeShells = false;             // keep faces, however many
    XYZ axisScales{1, 1, 1};                       // of the mapped item around it
    std::span<const IFCAnyHandle> parents;         // all mapped items around it, the outermost first
};

// One bad item leaves the others; the user learns which. kUnsupported when there was nothing but items of kinds that
// nobody reads, kNotImported when nothing came of it otherwise. Never answers kDone with nothing in the target.
Err processIFCRepresentation(const IFCAnyHandle& representation, ImporterIFC& importer, const ShapeTarget& target);
Err processIFCRepresentationItem(const IFCAnyHandle& item, ImporterIFC& importer, const ShapeTarget& target);
