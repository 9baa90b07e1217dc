#include "module/import/shapes/ObjectPlacements.h"

#include <algorithm>

#include "host/base/Diagnostics.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportInfoIFC.h"

Err setDocumentOrigin(const IFCAnyHandle& placement, ImportSession& session) {
    IFCImportTrfScope scope;
    if (Err err = processIFCLocalPlacement(placement, scope)) return err;
    Trf fileToDocument = scope.getTrf();
    if (Err err = fileToDocument.invert()) return err;
    session.getImportInfoIFC().setSite(placement, fileToDocument);
    return 0;
}

// Adds a placement and those that it is relative to, with their positions relative to the document's origin. The site's
// own placement isn't applied and undone, because that would lose digits.
static Err addToKnownPlacements(const IFCAnyHandle& placement, ImportInfoIFC::KnownPlacements& placements) {
    std::vector<IFCAnyHandle> chain;
    if (Err err = getPlacementChain(placement, chain)) return err;
    const auto firstKnown =
        std::ranges::find_if(chain, [&](const IFCAnyHandle& each) { return placements.contains(each.id()); });
    IFCImportTrfScope scope;
    scope.pushTrf(placements.at(firstKnown == chain.end() ? 0 : firstKnown->id()));
    for (auto next = std::reverse_iterator(firstKnown); next != chain.rend(); ++next) {
        if (Err err = pushPlacementChain({*next}, scope)) return err;
        placements[next->id()] = scope.getTrf();
    }
    return 0;
}

Err processIFCObjectPlacement(const IFCAnyHandle& placement, ImportSession& session, IFCImportTrfScope& scope) {
    ImportInfoIFC::KnownPlacements& knownPlacements = session.getImportInfoIFC().getKnownPlacements();
    if (Err err = knownPlacements.contains(placement.id()) ? 0 : addToKnownPlacements(placement, knownPlacements)) {
        dbgWarn("IFC: Error processing %s (#%d)", placement.getTypeName(), placement.stepId());
        return err;
    }
    scope.pushTrf(knownPlacements.at(placement.id()));
    return 0;
}
