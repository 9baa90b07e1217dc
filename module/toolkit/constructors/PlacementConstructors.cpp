// Entity constructors for points, directions and placements. Those that take the host's geometry are in
// module/common/GeometricEntities.cpp.
#include "module/toolkit/EntityConstructors.h"

IFCAnyHandle IFCFileOwner::createCartesianPoint(const std::vector<double>& coordinates) {
    return create("IfcCartesianPoint", {{"Coordinates", evenIfEmpty(coordinates)}});
}

IFCAnyHandle IFCFileOwner::createDirection(const std::vector<double>& directionRatios) {
    return create("IfcDirection", {{"DirectionRatios", evenIfEmpty(directionRatios)}});
}

IFCAnyHandle IFCFileOwner::createAxis2Placement2D(const IFCAnyHandle& location, const IFCAnyHandle& refDirection) {
    return create("IfcAxis2Placement2D", {{"RefDirection", refDirection}, {"Location", location}});
}

IFCAnyHandle IFCFileOwner::createAxis2Placement3D(const IFCAnyHandle& location, const IFCAnyHandle& axis,
                                                  const IFCAnyHandle& refDirection) {
    return create("IfcAxis2Placement3D", {{"Axis", axis}, {"RefDirection", refDirection}, {"Location", location}});
}

IFCAnyHandle IFCFileOwner::createCartesianTransformationOperator3D(const IFCAnyHandle& axis1, const IFCAnyHandle& axis2,
                                                                   const IFCAnyHandle& localOrigin,
                                                                   const IFCMeasureValue& scale,
                                                                   const IFCAnyHandle& axis3) {
    return create(
        "IfcCartesianTransformationOperator3D",
        {{"Axis3", axis3}, {"Axis1", axis1}, {"Axis2", axis2}, {"LocalOrigin", localOrigin}, {"Scale", scale}});
}

IFCAnyHandle IFCFileOwner::createLocalPlacement(const IFCAnyHandle& placementRelTo,
                                                const IFCAnyHandle& relativePlacement) {
    return create("IfcLocalPlacement", {{"PlacementRelTo", placementRelTo}, {"RelativePlacement", relativePlacement}});
}

IFCAnyHandle IFCFileOwner::create3DAxisFromLocalPlacement(const IFCAnyHandle& localPlacement) {
    requireTransaction(isTransactionStarted());
    return localPlacement.get("RelativePlacement");
}
