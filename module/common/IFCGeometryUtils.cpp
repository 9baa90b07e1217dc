#include "IFCGeometryUtils.h"

#include "module/common/NamedAttributes.h"
#include "module/common/GeometricEntities.h"

bool IFCGeometryUtils::boundaryHasSameSense(const IFCAnyHandle& faceBound) { return getOrientation(faceBound); }

std::vector<IFCAnyHandle> IFCGeometryUtils::getBoundaryPolygon(const IFCAnyHandle& faceBound) {
    return getPolygon(getBound(faceBound));
}

std::set<IFCAnyHandle> IFCGeometryUtils::getFaceBounds(const IFCAnyHandle& face) { return getBounds(face); }

std::set<IFCAnyHandle> IFCGeometryUtils::getClosedShellFaces(const IFCAnyHandle& closedShell) {
    return getCfsFaces(closedShell);
}

IFCAnyHandle IFCGeometryUtils::getFaceOuterBoundary(const IFCAnyHandle& entity) { return getOuter(entity); }

IFCAnyHandle IFCGeometryUtils::getPlacementRelToFromLocalPlacement(const IFCAnyHandle& localPlacement) {
    return getPlacementRelTo(localPlacement);
}

IFCAnyHandle IFCGeometryUtils::getRelativePlacementFromLocalPlacement(const IFCAnyHandle& localPlacement) {
    return getRelativePlacement(localPlacement);
}

void IFCGeometryUtils::setRelativePlacement(const IFCAnyHandle& localPlacement, const IFCAnyHandle& placement) {
    ::setRelativePlacement(localPlacement, placement);
}

std::vector<IFCAnyHandle> IFCGeometryUtils::getRepresentationMaps(const IFCAnyHandle& typeObject) {
    return ::getRepresentationMaps(typeObject);
}

void IFCGeometryUtils::addItemsToShape(const IFCAnyHandle& shapeRepresentation, const std::set<IFCAnyHandle>& items) {
    addItemsToShapeRepresentation(shapeRepresentation, items);
}
