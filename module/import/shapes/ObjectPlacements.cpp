#include "module/import/shapes/ObjectPlacements.h"

#include <algorithm>

#include "host/base/Diagnostics.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportInfoIFC.h"

Err setIFCSitePlacement(const IFCAnyHandle& placement, ImportSession& session) {
    IFCImportTrfScope scope;
    if (Err err = processIFCLocalPlacement(placement, scope)) return err;
    Trf toSite = scope.getTrf();
    if (Err err = toSite.invert()) return err;
    session.getImportInfoIFC().setSite(placement, toSite);
    return 0;
}

// Adds a placement and those that it is relative to, with their positions relative to the site. The site's own
// placement isn't applied and undone, because that would lose digits.
static Err addToKnownPlacements(const IFCAnyHandle& placement, ImportInfoIFC::KnownPlacements& placements) {
    std::vector<IFCAnyHandle> chain;
    if (Err err = getPlacementChain(placement, chain)) return err;
    const auto known =
        std::ranges::find_if(chain, [&](const IFCAnyHandle& each) { return placements.contains(each.id()); });
    IFCImportTrfScope scope;
    scope.pushTrf(placements.at(known == chain.end() ? 0 : known->id()));
    for (auto next = std::reverse_iterator(known); next != chain.rend(); ++next) {
        if (Err err = readPlacementChain({*next}, scope)) return err;
        placements[next->id()] = scope.getTrf();
    }
    return 0;
}

Err processIFCObjectPlacement(const IFCAnyHandle& placement, ImportSession& session, IFCImportTrfScope& scope) {
    ImportInfoIFC::KnownPlacements& known = session.getImportInfoIFC().getKnownPlacements();
    if (Err err = known.contains(placement.id()) ? 0 : addToKnownPlacements(placement, known)) {
        dbgWarn("IFC: Error processing %s (#%d)", placement.getTypeName(), placement.stepId());
        return err;
    }
    scope.pushTrf(known.at(placement.id()));
    return 0;
}
