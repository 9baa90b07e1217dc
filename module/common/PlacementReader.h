// The frame that a placement entity describes.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class IFCImportTrfScope;

enum class IFCPlacementDimension { Any = -1, Two = 2, Three = 3 };

// Reads an IfcAxis2Placement2D or 3D and pushes its frame onto the scope. The axes come out at right angles and with
// the length 1, whatever the file's are, and snapped as DirectionSnapping.h tells. Fails, and pushes nothing, for
// anything else, and for axes that give no frame.
Err processIFCAxis2Placement(const IFCAnyHandle& placement, IFCImportTrfScope& scope,
                             IFCPlacementDimension dimension = IFCPlacementDimension::Any);

// An IfcLocalPlacement and all that it is relative to, the outermost first. Fails for any other placement in the chain,
// and for a chain that has no end; some of it may be on the scope then.
Err processIFCLocalPlacement(const IFCAnyHandle& placement, IFCImportTrfScope& scope);

// The same in two steps, for those who leave something out. The chain begins with the placement itself.
Err getPlacementChain(const IFCAnyHandle& placement, std::vector<IFCAnyHandle>& chain);
Err readPlacementChain(const std::vector<IFCAnyHandle>& chain, IFCImportTrfScope& scope);
