#include "module/common/PlacementReader.h"

#include "host/base/Diagnostics.h"
#include "module/common/DirectionSnapping.h"
#include "module/common/GeometricEntities.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"

// Reads the direction that an attribute refers to. An unset attribute has the schema's default.
static Err readDirection(const IFCAnyHandle& placement, const char* attribute, const XYZ& defaultDirection,
                         XYZ& unitVector) {
    unitVector = defaultDirection;
    const IFCAnyHandle direction = placement.get(attribute);
    if (!direction.hasValue()) return 0;
    unitVector = getDirectionXYZ(direction);
    if (Err err = vecUnit(unitVector)) return err;
    fixImportDirection(unitVector);
    return 0;
}

Err processIFCAxis2Placement(const IFCAnyHandle& placement, IFCImportTrfScope& scope, IFCPlacementDimension dimension) {
    const bool is2D = placement.isType(IFCEntityType::IfcAxis2Placement2D);
    const bool is3D = placement.isType(IFCEntityType::IfcAxis2Placement3D);
    const IFCPlacementDimension otherDimension = is2D ? IFCPlacementDimension::Three : IFCPlacementDimension::Two;
    if ((!is2D && !is3D) || dimension == otherDimension) {
        dbgWarn("IFC: Expected IFCAxis2Placement of dim %d, found #%d.", static_cast<int>(dimension),
                placement.stepId());
        return 1;
    }

    XYZ x, z(0, 0, 1);
    if (Err err = is2D ? 0 : readDirection(placement, "Axis", z, z)) return err;
    const XYZ defaultX = vecsAreParallel(z, {1, 0, 0}) ? XYZ(0, 1, 0) : XYZ(1, 0, 0);
    if (Err err = readDirection(placement, "RefDirection", defaultX, x)) return err;
    x -= z * vecDot(x, z);
    if (vecUnit(x)) return 1;
    const XYZ origin = getCartesianPointXYZ(getLocation(placement));
    if (!vecIsFinite(origin)) return 1;
    scope.pushTrf({x, vecCross(z, x), z, origin});
    return 0;
}

Err getPlacementChain(const IFCAnyHandle& placement, std::vector<IFCAnyHandle>& chain) {
    constexpr std::size_t kLongestChain = 1000, kUsualLength = 5;
    chain.clear();
    chain.reserve(kUsualLength);
    for (IFCAnyHandle next = placement; chain.empty() || next.hasValue(); next = getPlacementRelTo(next)) {
        if (!next.isType(IFCEntityType::IfcLocalPlacement) || chain.size() == kLongestChain) return 1;
        chain.push_back(next);
    }
    return 0;
}

Err pushPlacementChain(const std::vector<IFCAnyHandle>& chain, IFCImportTrfScope& scope) {
    for (auto placement = chain.rbegin(); placement != chain.rend(); ++placement) {
        const IFCAnyHandle relative = getRelativePlacement(*placement);
        if (Err err = relative.hasValue() ? processIFCAxis2Placement(relative, scope) : 0) return err;
    }
    return 0;
}

Err processIFCLocalPlacement(const IFCAnyHandle& placement, IFCImportTrfScope& scope) {
    std::vector<IFCAnyHandle> chain;
    if (Err err = getPlacementChain(placement, chain)) return err;
    return pushPlacementChain(chain, scope);
}
