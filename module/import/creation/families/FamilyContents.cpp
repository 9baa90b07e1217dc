#include "module/import/creation/families/FamilyContents.h"

#include "host/elements/components/Family.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/Sketch.h"

static std::vector<ElementId> getContents(const ADocument& document, ElementId id) {
    const Family* family = document.getElementAs<Family>(id);
    return family ? family->getContents() : std::vector<ElementId>();
}

ReferenceLevel findReferenceLevelSketchPlane(const ADocument& document, ElementId family) {
    for (const ElementId id : getContents(document, family)) {
        const auto* sketchPlane = document.getElementAs<SketchPlane>(id);
        const auto* plan = sketchPlane ? document.getElementAs<DBViewPlan>(sketchPlane->getPlaneOwnerId()) : nullptr;
        if (plan && almostEqual(plan->getLevelElevation(), 0)) return {id, plan->getId(), plan->getAssocLevelId()};
    }
    return {};
}

ElementId findFamilyExtrusionElement(const ADocument& document, ElementId family) {
    for (const ElementId id : getContents(document, family)) {
        const auto* extrusion = document.getElementAs<ExtrusionElem>(id);
        if (extrusion && !extrusion->isCutting()) return id;
    }
    return {};
}
