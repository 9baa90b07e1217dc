// From the representation of a product to shapes. Each of its items goes to the reader for its kind (ItemReaders.h),
// which draws it or fills a record with it:
//
//   GGroup shapes;
//   Err err = processIFCRepresentation(body, session, {.group = &shapes});
//
//   IFCImportCurveData axis;
//   Err err = processIFCRepresentation(axisRepresentation, session, {.record = &axis});
//
// The placement of the product must be on the import's stack; see ObjectPlacements.h.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"
#include "host/geometry/curves/BBox.h"

class GGroup;
struct IFCImportData;
class ImportSession;

// Where shapes go. What is null is not wanted.
struct ShapeTarget {
    GGroup* group = nullptr;              // solids, faces, curves and texts, as nodes of their own
    IFCImportData* record = nullptr;      // what to know instead of to draw
    bool noMeshForLargeShells = false;    // keep faces, however many
    XYZ axisScales{1, 1, 1};              // of the mapped item around it
    bool isMapped = false;                // others may show the same
    BBox within{};                        // of a tool: where it can cut anything; empty for everywhere
};

// One bad item leaves the others, unless there is only a record and it says that they belong together; the user learns
// which. 0 when something came of it, kUnsupported when all items are of kinds that nobody reads, and
// another code otherwise.
Err processIFCRepresentation(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target);

// Adds nothing to the group when it fails.
Err processIFCRepresentationItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
