#include "module/import/shapes/RepresentationContext.h"

#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"

static double readReal(const IFCAnyHandle& entity, const char* attribute, double ifUnset) {
    EDMReal value;
    entity.get(attribute, value);
    return value.hasValue() && std::isfinite(value.value) ? value.value : ifUnset;
}

Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, ImportSession& session, IFCContextSettings& settings) {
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
    const double feetPerUnit = session.getImportInfoIFC().getImportExportInfo().getLinearScale();
    settings.dimension = dimension.hasValue() ? dimension.value : 3;
    settings.targetScale = isSub ? readReal(context, "TargetScale", 1) : 1;
    settings.precision = std::max(kTolerance, feetPerUnit * readReal(root, "Precision", 0));
    return 0;
}
