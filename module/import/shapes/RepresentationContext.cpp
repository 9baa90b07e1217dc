#include "module/import/shapes/RepresentationContext.h"

#include <cmath>

#include "module/import/session/ImportDiagnostics.h"

Err processIFCGeometricRepresentationContext(const IFCAnyHandle& context, double& targetScale) {
    IFCAnyHandle root = context;
    // The schema allows one level of subcontexts. A file may have more, or a cycle.
    for (int depth = 0; root.isType(IFCEntityType::IfcGeometricRepresentationSubContext); ++depth) {
        if (depth == 10) return 1;
        root = root.get("ParentContext");
    }
    if (!root.isType(IFCEntityType::IfcGeometricRepresentationContext)) {
        warnUnhandledEntity(root.hasValue() ? root : context);
        return 1;
    }
    EDMReal scale;
    if (context != root) context.get("TargetScale", scale);
    targetScale = scale.hasValue() && std::isfinite(scale.value) ? scale.value : 1;
    return 0;
}
