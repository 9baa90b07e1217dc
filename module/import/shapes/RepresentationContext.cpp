#include "module/import/shapes/RepresentationContext.h"

#include "module/common/IFCDiagnostics.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportFrame.h"

static double readReal(const IFCAnyHandle& entity, const char* attribute, double ifUnset) {
    EDMReal value;
    entity.get(attribute, value);
    return value.hasValue() && std::isfinite(value.value) ? value.value : ifUnset;
}

// The world is around everything, but the product's placement is on the scope already. Inside that the world's frame would
// move products that are turned another way than others.
static Err pushWorld(const IFCAnyHandle& world, ImportSession& session, IFCImportTrfScope& scope) {
    IFCImportTrfScope frame(nullptr, 1, scope.getTolerance());
    if (Err err = readAxis2Placement(world, frame)) return err;
    const Trf toSite = session.getFrame().getTrfToSite();
    Trf placement = scope.getTrf(), fromPlacement, fromSite = toSite;
    placement.origin *= 1 / session.getLengthScale();
    fromPlacement = placement;
    if (frame.getTrf().isIdentity() || fromPlacement.invert() || fromSite.invert()) return 0;
    const Trf aroundSite = Trf::concatTrf(toSite, Trf::concatTrf(frame.getTrf(), fromSite));
    scope.pushTrf(Trf::concatTrf(fromPlacement, Trf::concatTrf(aroundSite, placement)));
    return 0;
}

Err readRepresentationContext(const IFCAnyHandle& context, ImportSession& session,
                              IFCContextSettings& settings, IFCImportTrfScope* scope) {
    IFCAnyHandle root = context;
    // The schema allows one level; a file may have more, and go in circles.
    for (int level = 0; root.isType(IFCEntityType::IfcGeometricRepresentationSubContext); ++level) {
        if (level == 10) return 1;
        root = root.get("ParentContext");
    }
    if (!root.isType(IFCEntityType::IfcGeometricRepresentationContext)) {
        warnUnhandledEntity(root.hasValue() ? root : context);
        return 1;
    }
    const bool isSub = context != root;
    EDMInteger dimension;
    root.get("CoordinateSpaceDimension", dimension);
    const double feetPerUnit = session.getFrame().getImportExportInfo().getLinearScale();
    settings.dimension = dimension.hasValue() ? dimension.value : 3;
    settings.targetScale = isSub ? readReal(context, "TargetScale", 1) : 1;
    settings.precision = std::max(kTolerance, feetPerUnit * readReal(root, "Precision", 0));

    const IFCAnyHandle world = root.get("WorldCoordinateSystem");
    return scope && world.hasValue() ? pushWorld(world, session, *scope) : 0;
}
