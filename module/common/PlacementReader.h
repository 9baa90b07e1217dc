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

// Reads an IfcLocalPlacement and all that it is relative to, the outermost first. Fails if there is another kind of
// placement among them, if they refer to each other endlessly, or if one has invalid coordinates or axes. The scope may
// then have the transforms of some of them.
Err processIFCLocalPlacement(const IFCAnyHandle& placement, IFCImportTrfScope& scope);

// Read a local placement in two steps, for callers that leave out some of the placements it is relative to. The chain
// begins with the placement itself.
Err getPlacementChain(const IFCAnyHandle& placement, std::vector<IFCAnyHandle>& chain);
Err pushPlacementChain(const std::vector<IFCAnyHandle>& chain, IFCImportTrfScope& scope);
