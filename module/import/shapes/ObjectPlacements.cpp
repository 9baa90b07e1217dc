#include "module/import/shapes/ObjectPlacements.h"

#include "host/base/Diagnostics.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportInfoIFC.h"

Err setIFCSitePlacement(const IFCAnyHandle& placement, ImportSession& session) {
    IFCImportTrfScope scope(nullptr, 1, kTolerance);
    if (Err err = processIFCLocalPlacement(placement, scope)) return err;
    Trf toSite = scope.getTrf();
    if (Err err = toSite.invert()) return err;
    session.getImportInfoIFC().setSite(placement, toSite);
    return 0;
}

Err processIFCObjectPlacement(const IFCAnyHandle& placement, ImportSession& session, IFCImportTrfScope& scope) {
    std::vector<IFCAnyHandle> chain;
    if (Err err = placement.hasValue() ? getPlacementChain(placement, chain) : 0) {
        dbgWarn("IFC: Error processing %s (#%d)", placement.getTypeName(), placement.stepId());
        return err;
    }
    const ImportInfoIFC& info = session.getImportInfoIFC();
    // Most products hang on the site. Leaving its placement out is exact, where taking it back would cost digits.
    const auto site = std::find(chain.begin(), chain.end(), info.getSitePlacement());
    if (site == chain.end()) scope.pushTrf(info.getTrfToSite());
    chain.erase(site, chain.end());
    return readPlacementChain(chain, scope);
}
