// Exports make placements that place nothing: steps on the way to those that do. Before a file is written they go, and
// what hung on them hangs on their parents, at the same spot.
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

// Moves the children to the placement's parent, and says whether none is left. Adds the frames that it makes.
bool moveToParent(IFCFileOwner& file, const IFCHandleSet& children, const IFCAnyHandle& placement,
                  IFCHandleSet& frames) {
    const IFCAnyHandle parent = getPlacementRelTo(placement);
    IFCImportTrfScope scope;    // in file units, going in and coming out
    if (processIFCAxis2Placement(getRelativePlacement(placement), scope)) {
        dbgWarn("IFC: Unexpected error trying to remove redundant placement, continuing.");
        return false;
    }
    bool allMoved = true;
    for (const IFCAnyHandle& child : children) {
        IFCImportTrfScope childScope;
        childScope.pushTrf(scope.getTrf());
        const bool isCircle = child == parent || child == placement;
        if (isCircle || processIFCAxis2Placement(getRelativePlacement(child), childScope)) {
            dbgWarn("IFC: Unexpected error trying to modify placement, continuing.");
            allMoved = false;
            continue;
        }
        IFCTransaction transaction(file);
        const IFCAnyHandle moved = file.createAxis2Placement3D(childScope.getTrf());
        transaction.commit();
        frames.insert(moved);
        setRelativePlacement(child, moved);
        setPlacementRelTo(child, parent);
    }
    return allMoved;
}

// From the last one made to the first: what an entity refers to is nearly always older, and has lost its user by then.
void removeUnreferenced(std::vector<IFCAnyHandle> items) {
    std::ranges::sort(items, std::greater());
    for (IFCAnyHandle& item : items)
        if (!edmiIsReferenced(item.id())) item.Delete();
}

}    // namespace

void IFCFileOwner::removeUnusedPointers() {
    const IFCInverseManager& inverses = getIFCInverseManager();
    // Nothing seems to be used when the caller keeps the inverses himself.
    if (inverses.isUserControlled()) return;

    std::vector<IFCAnyHandle> placements;
    model_.getEntityList(IFCEntityType::IfcLocalPlacement, placements, IFCSubtypes::Exclude);
    IFCHandleSet frames;    // they go with their placements
    for (const IFCAnyHandle& placement : placements)
        if (const IFCAnyHandle frame = getRelativePlacement(placement); frame.hasValue()) frames.insert(frame);
    for (IFCAnyHandle& placement : placements) {
        IFCHandleSet products, children;
        // Before IFC2x3 a schema doesn't tell what a placement places; then it stays.
        if (inverses.getInverse(placement, "PlacesObject", products) || !products.empty()) continue;
        if (inverses.getInverse(placement, "ReferencedByPlacements", children)) continue;
        // A child that stays keeps its parent: without one it would jump to the origin of the world.
        if (children.empty() || moveToParent(*this, children, placement, frames)) placement.Delete();
    }
    placements.clear();
    // Where the schema doesn't tell what a placement places, those stay that anything refers to.
    model_.getEntityList(IFCEntityType::IfcLocalPlacement, placements, IFCSubtypes::Exclude);
    removeUnreferenced(placements);
    removeUnreferenced({frames.begin(), frames.end()});
}

void IFCFileOwner::removeUnusedGeometry() {
    std::vector<IFCAnyHandle> items;
    model_.getEntityList(IFCEntityType::IfcGeometricRepresentationItem, items, IFCSubtypes::Include);
    if (!getIFCInverseManager().isUserControlled()) removeUnreferenced(std::move(items));
}
