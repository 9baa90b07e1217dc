#include "IFCGeometryUtils.h"

#include <algorithm>

#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"

bool IFCGeometryUtils::boundaryHasSameSense(const IFCAnyHandle& faceBound) { return getOrientation(faceBound); }

std::vector<IFCAnyHandle> IFCGeometryUtils::getBoundaryPolygon(const IFCAnyHandle& faceBound) {
    return getPolygon(getBound(faceBound));
}

std::set<IFCAnyHandle> IFCGeometryUtils::getFaceBounds(const IFCAnyHandle& face) { return getBounds(face); }

bool IFCGeometryUtils::isClosedShell(const std::set<IFCAnyHandle>& faces) {
    std::set<std::pair<IFCAnyHandle, IFCAnyHandle>> unpaired;    // edges that only one face has had so far
    for (const IFCAnyHandle& face : faces) {
        for (const IFCAnyHandle& bound : getBounds(face)) {
            std::vector<IFCAnyHandle> corners = getPolygon(getBound(bound));
            if (corners.size() < 3) return false;
            if (!getOrientation(bound)) std::ranges::reverse(corners);
            IFCAnyHandle from = corners.back();
            for (const IFCAnyHandle& to : corners) {
                if (unpaired.erase({to, from}) == 0 && !unpaired.insert({from, to}).second) return false;
                from = to;
            }
        }
    }
    return faces.size() >= 4 && unpaired.empty();
}

std::set<IFCAnyHandle> IFCGeometryUtils::getClosedShellFaces(const IFCAnyHandle& closedShell) {
    return getCfsFaces(closedShell);
}

IFCAnyHandle IFCGeometryUtils::getFaceOuterBoundary(const IFCAnyHandle& solid) { return getOuter(solid); }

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
