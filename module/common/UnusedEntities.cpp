// Deletes unused geometry and placements, which exports create as intermediate steps. Placements relative to a deleted
// one keep their position, and become relative to its parent.
#include <algorithm>
#include <functional>

#include "IFCTransaction.h"
#include "host/base/Diagnostics.h"
#include "module/common/GeometricEntities.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/common/PlacementReader.h"
#include "module/toolkit/IFCInverseManager.h"
#include "sdai/sdai.h"

namespace {

// Makes the children relative to the placement's parent, and returns whether all could be changed. `coordinateSystems`
// receives the coordinate systems that are created for them.
bool reparentChildren(IFCFileOwner& file, const IFCHandleSet& children, const IFCAnyHandle& placement,
                      IFCHandleSet& coordinateSystems) {
    const IFCAnyHandle parent = getPlacementRelTo(placement);
    IFCImportTrfScope scope;    // without a session, transforms stay in the file's units
    if (processIFCAxis2Placement(getRelativePlacement(placement), scope)) {
        dbgWarn("IFC: Unexpected error trying to remove redundant placement, continuing.");
        return false;
    }
    bool allChanged = true;
    for (const IFCAnyHandle& child : children) {
        IFCImportTrfScope childScope;
        childScope.pushTrf(scope.getTrf());
        const bool isCycle = child == parent || child == placement;
        if (isCycle || processIFCAxis2Placement(getRelativePlacement(child), childScope)) {
            dbgWarn("IFC: Unexpected error trying to modify placement, continuing.");
            allChanged = false;
            continue;
        }
        IFCTransaction transaction(file);
        const IFCAnyHandle newCoordinateSystem = file.createAxis2Placement3D(childScope.getTrf());
        transaction.commit();
        coordinateSystems.insert(newCoordinateSystem);
        setRelativePlacement(child, newCoordinateSystem);
        setPlacementRelTo(child, parent);
    }
    return allChanged;
}

// Deletes the items that nothing refers to, the newest first: what an entity refers to is nearly always older, and may
// be unused by then.
void removeUnreferenced(std::vector<IFCAnyHandle> items) {
    std::ranges::sort(items, std::greater());
    for (IFCAnyHandle& item : items)
        if (!edmiIsReferenced(item.id())) item.Delete();
}

}    // namespace

void IFCFileOwner::removeUnusedPointers() {
    const IFCInverseManager& inverses = getIFCInverseManager();
    // If the exporter keeps its own record of references, none are found here, and placements in use would be deleted.
    if (inverses.isUserControlled()) return;

    std::vector<IFCAnyHandle> placements;
    model_.getEntityList(IFCEntityType::IfcLocalPlacement, placements, IFCSubtypes::Exclude);
    IFCHandleSet coordinateSystems;    // deleted at the end if nothing refers to them
    for (const IFCAnyHandle& placement : placements)
        if (const IFCAnyHandle coordinateSystem = getRelativePlacement(placement); coordinateSystem.hasValue())
            coordinateSystems.insert(coordinateSystem);
    for (IFCAnyHandle& placement : placements) {
        IFCHandleSet products, children;
        // Schemas before IFC2x3 have no attribute PlacesObject, so the placement stays for now.
        if (inverses.getInverse(placement, "PlacesObject", products) || !products.empty()) continue;
        if (inverses.getInverse(placement, "ReferencedByPlacements", children)) continue;
        // The placement is only deleted if all its children could be attached to its parent instead.
        if (children.empty() || reparentChildren(*this, children, placement, coordinateSystems)) placement.Delete();
    }
    placements.clear();
    // The loop has skipped older schemas: in their files, only placements that nothing refers to are deleted.
    model_.getEntityList(IFCEntityType::IfcLocalPlacement, placements, IFCSubtypes::Exclude);
    removeUnreferenced(placements);
    removeUnreferenced({coordinateSystems.begin(), coordinateSystems.end()});
}

void IFCFileOwner::removeUnusedGeometry() {
    std::vector<IFCAnyHandle> items;
    model_.getEntityList(IFCEntityType::IfcGeometricRepresentationItem, items, IFCSubtypes::Include);
    if (!getIFCInverseManager().isUserControlled()) removeUnreferenced(std::move(items));
}
