#include "module/import/creation/families/ReferenceLevel.h"

#include "host/elements/components/Family.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/Sketch.h"

ReferenceLevel findReferenceLevelSketchPlane(const ADocument& document, ElementId id) {
    const Family* family = document.getElementAs<Family>(id);
    if (!family) return {};
    for (const ElementId content : family->getContents()) {
        const auto* sketchPlane = document.getElementAs<SketchPlane>(content);
        const auto* plan = sketchPlane ? document.getElementAs<DBViewPlan>(sketchPlane->getPlaneOwnerId()) : nullptr;
        if (plan && almostEqual(plan->getLevelElevation(), 0)) return {content, plan->getId(), plan->getAssocLevelId()};
    }
    return {};
}
