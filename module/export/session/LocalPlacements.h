// Local placements of products, in the file's unit, and the frame that geometry is written in.
//
//   Trf inOpening;
//   if (Err err = relatePlacements(getObjectPlacement(door), openingPlacement, inOpening)) return err;
//   setObjectPlacement(door, createLocalPlacementFromVecs(file, openingPlacement, &inOpening.origin, &inOpening.z, &inOpening.x));
//
// Functions that create entities need a transaction.
#pragma once

#include "IFCFileOwner.h"
#include "host/document/interop/ItfInfo.h"

// Computes the placement relative to the reference. Fails if either can't be read, and leaves `relative` unchanged.
Err relatePlacements(const IFCAnyHandle& placement, const IFCAnyHandle& reference, Trf& relative);

// Creates an equal placement with the same parent. An empty handle stays empty.
IFCAnyHandle copyLocalPlacement(IFCFileOwner& file, const IFCAnyHandle& placement);

// Creates a placement relative to another one or, if `relativeTo` is empty, to the world. Null vectors are as for
// createAxisFromVecs.
IFCAnyHandle createLocalPlacementFromVecs(IFCFileOwner& file, const IFCAnyHandle& relativeTo,
                                          const XYZ* origin = nullptr, const XYZ* zAxis = nullptr,
                                          const XYZ* xAxis = nullptr);

// Returns the transform from document coordinates to the current frame. The origin is in the file's unit, but the axes
// aren't scaled: a point p in feet goes to origin + scale * vector(p).
Trf getExportTransform(const ItfExportInfo& info);
// Maps document coordinates by this transform alone (in feet) until popTransform, whatever the current frame is.
// Returns the number to pass to popTransform.
int pushTransformFromDocument(ItfExportInfo& info, const Trf& transform);

// Nests a frame, in feet, in the current export frame until the scope ends.
class PushedTransform {
public:
    PushedTransform(ItfExportInfo& info, const Trf& trf) : info_(info), pushed_(info.pushTransform(trf)) {}
    ~PushedTransform() { info_.popTransform(pushed_); }
    PushedTransform(const PushedTransform&) = delete;
    PushedTransform& operator=(const PushedTransform&) = delete;

private:
    ItfExportInfo& info_;
    const int pushed_;
};
