// Reads the coordinate systems that placements describe.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class IFCImportTrfScope;

enum class IFCPlacementDimension { Any = -1, Two = 2, Three = 3 };

// Reads an IfcAxis2Placement2D or 3D, and pushes its coordinate system onto the scope. The axes become orthonormal, and
// are corrected by DirectionSnapping.h. Fails, and pushes nothing, for other entities and invalid placements.
Err processIFCAxis2Placement(const IFCAnyHandle& placement, IFCImportTrfScope& scope,
                             IFCPlacementDimension dimension = IFCPlacementDimension::Any);

// Reads an IfcLocalPlacement and all placements that it is relative to, and pushes them onto the scope, the outermost
// first. Fails for other kinds of placements, cycles, and invalid coordinates or axes. Some placements may then have
// been pushed.
Err processIFCLocalPlacement(const IFCAnyHandle& placement, IFCImportTrfScope& scope);

// Read a local placement in two steps, for callers that leave out some of the placements it is relative to. The chain
// begins with the placement itself.
Err getPlacementChain(const IFCAnyHandle& placement, std::vector<IFCAnyHandle>& chain);
Err pushPlacementChain(const std::vector<IFCAnyHandle>& chain, IFCImportTrfScope& scope);
