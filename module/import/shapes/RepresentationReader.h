// Reads representations. Each item goes to the reader for its kind (ItemReaders.h), which draws it or fills a record:
//
//   GGroup shapes;
//   Err err = processIFCRepresentation(body, session, {.group = &shapes});
//
//   IFCImportCurveData axis;
//   Err err = processIFCRepresentation(axisRepresentation, session, {.record = &axis});
//
// The product's placement must be on the import's stack; see ObjectPlacements.h.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/geometry/curves/BBox.h"

class GGroup;
struct IFCImportData;
class ImportSession;

// Receives the shapes that are read. Either pointer may be null.
struct ShapeTarget {
    GGroup* group = nullptr;              // graphics, such as solids, meshes and curves
    IFCImportData* record = nullptr;      // receives data such as extrusions instead of graphics; see ImportData.h
    bool noMeshForLargeShells = false;    // large shells keep their faces
    XYZ axisScales{1, 1, 1};              // of the mapped item around the shapes
    bool isMapped = false;                // whether the shapes belong to a mapped item, and may be used several times
    BBox regionOfInterest{};              // shapes outside this box don't matter; empty for no limit
};

// Reads all items. Those that can't be read are left out, usually with a warning. Fails if none can be read, or if the
// user cancels. A record may refuse warnings, and end the reading at the first failure; see IFCImportData.
Err processIFCRepresentation(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target);

// Reads one item. On failure, adds nothing to `target.group`.
Err processIFCRepresentationItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
