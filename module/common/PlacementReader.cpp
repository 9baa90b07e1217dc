#include "module/common/PlacementReader.h"

#include "host/base/Diagnostics.h"
#include "module/common/GeometricEntities.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"

// The direction that an attribute refers to, or the one that the schema gives when it is unset.
static XYZ readDirection(const IFCAnyHandle& placement, const char* attribute, const XYZ& ifUnset) {
    const IFCAnyHandle direction = placement.get(attribute);
    return direction.hasValue() ? getDirectionXYZ(direction) : ifUnset;
}

Err processIFCAxis2Placement(const IFCAnyHandle& placement, IFCImportTrfScope& scope, IFCPlacementDimension dimension) {
    const bool isPlanar = placement.isType(IFCEntityType::IfcAxis2Placement2D);
    const bool isSpatial = placement.isType(IFCEntityType::IfcAxis2Placement3D);
    const IFCPlacementDimension unwanted = isPlanar ? IFCPlacementDimension::Three : IFCPlacementDimension::Two;
    if ((!isPlanar && !isSpatial) || dimension == unwanted) {
        dbgWarn("IFC: Expected IFCAxis2Placement of dim %d, found #%d.", static_cast<int>(dimension), placement.stepId());
        return 1;
    }

    XYZ z = isPlanar ? XYZ(0, 0, 1) : readDirection(placement, "Axis", {0, 0, 1});
    if (vecUnit(z)) return 1;
    XYZ x = readDirection(placement, "RefDirection", vecsAreParallel(z, {1, 0, 0}) ? XYZ(0, 1, 0) : XYZ(1, 0, 0));
    if (vecUnit(x)) return 1;
    x -= z * vecDot(x, z);
    if (vecUnit(x)) return 1;
    scope.pushTrf({x, vecCross(z, x), z, getCartesianPointXYZ(getLocation(placement))});
    return 0;
}

Err processIFCLocalPlacement(const IFCAnyHandle& placement, IFCImportTrfScope& scope) {
    constexpr std::size_t kLongestChain = 1000;    // buildings have about five
    Arr<IFCAnyHandle> chain;
    for (IFCAnyHandle next = placement; chain.empty() || next.hasValue(); next = getPlacementRelTo(next)) {
        if (!next.isType(IFCEntityType::IfcLocalPlacement) || chain.size() == kLongestChain) return 1;
        chain.push_back(next);
    }
    while (!chain.empty()) {
        const IFCAnyHandle relative = getRelativePlacement(chain.back());
        if (Err err = relative.hasValue() ? processIFCAxis2Placement(relative, scope) : 0) return err;
        chain.pop_back();
    }
    return 0;
}
