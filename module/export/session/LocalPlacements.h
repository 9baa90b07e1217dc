// Local placements of products, in the file's unit.
//
//   Trf inOpening;
//   if (Err err = relatePlacements(getObjectPlacement(door), openingPlacement, inOpening)) return err;
//   setObjectPlacement(door, createLocalPlacementFromVecs(file, openingPlacement, &inOpening.origin, &inOpening.z,
//                                                         &inOpening.x));
//
// Functions that create entities need a transaction.
#pragma once

#include "IFCFileOwner.h"
#include "host/geometry/curves/Trf.h"

class ExportSession;

// Computes the placement relative to the reference. Fails if either can't be read, and leaves `relative` unchanged.
Err relatePlacements(const IFCAnyHandle& placement, const IFCAnyHandle& reference, Trf& relative);

// Creates an equal placement with the same parent. An empty handle stays empty.
IFCAnyHandle copyLocalPlacement(IFCFileOwner& file, const IFCAnyHandle& placement);

// Creates a placement relative to another one or, if `relativeTo` is empty, to the world. Null pointers stand for the
// defaults of createAxisFromVecs.
IFCAnyHandle createLocalPlacementFromVecs(IFCFileOwner& file, const IFCAnyHandle& relativeTo,
                                          const XYZ* origin = nullptr, const XYZ* zAxis = nullptr,
                                          const XYZ* xAxis = nullptr);

// Returns the transform from the document to a placement, in feet. If the placement can't be read, this is the
// identity, with a warning.
Trf getTrfToPlacement(const ExportSession& session, const IFCAnyHandle& placement);
