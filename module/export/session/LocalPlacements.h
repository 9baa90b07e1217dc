// Placements of products in relation to each other, in the file's unit, and the frame that geometry is written in.
//
//   Trf inOpening;
//   if (Err err = relatePlacements(getObjectPlacement(door), openingPlacement, inOpening)) return err;
//   setObjectPlacement(door, createLocalPlacementFromVecs(file, openingPlacement, &inOpening.origin, &inOpening.z, &inOpening.x));
//
// What creates something needs a transaction.
#pragma once

#include "IFCFileOwner.h"
#include "host/document/interop/ItfInfo.h"

// Where the first one lies, seen from the reference. Fails, and hands out nothing, when one can't be read.
Err relatePlacements(const IFCAnyHandle& placement, const IFCAnyHandle& reference, Trf& relative);

// At the same place, relative to the same one. An empty handle for an empty one.
IFCAnyHandle copyLocalPlacement(IFCFileOwner& file, const IFCAnyHandle& placement);

// With an empty handle, relative to the world. Null vectors are as for createAxisFromVecs.
IFCAnyHandle createLocalPlacementFromVecs(IFCFileOwner& file, const IFCAnyHandle& relativeTo,
                                          const XYZ* origin = nullptr, const XYZ* zAxis = nullptr,
                                          const XYZ* xAxis = nullptr);

// From the host's coordinates to those that are written now. The origin is in the file's unit and the axes are turned
// only: a point p in feet goes to origin + scale * vector(p).
Trf getExportTransform(const ItfExportInfo& info);
// Writes what lies in the document where the transform puts it, in feet, until popTransform: whatever frame was written
// in before. Returns the number by which it can be taken back.
int pushTransformFromDocument(ItfExportInfo& info, const Trf& transform);

// Writes geometry in a frame inside the one that there is, in feet, for as long as the scope lasts.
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
