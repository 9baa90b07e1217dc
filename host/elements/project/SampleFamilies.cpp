#include "host/elements/project/SampleFamilies.h"

#include <stdexcept>

#include "host/elements/components/NewFamily.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/Sketch.h"

void mustWork(Err err) {
    if (err) throw std::logic_error(std::string("A sample can't be built: ") + getText(err));
}

ExtrusionElem& addPrism(ADocument& document, const Family& family, const CurveLoop& outline, const XYZ& extrusion,
                        const FamElemVisibility& visibility) {
    Sketch* sketch = createSketchForCurveLoops(document, {&outline, 1});
    ExtrusionElem& prism =
        document.add(std::make_unique<ExtrusionElem>(sketch->getId(), 0, vecDot(extrusion, sketch->getNorm())));
    sketch->setUserId(prism.getId());
    mustWork(registerElementWithFamily(document, family.getId(), prism.getId(), visibility));
    return prism;
}

ExtrusionElem& addBox(ADocument& document, const Family& family, const XYZ& from, const XYZ& size,
                      const FamElemVisibility& visibility) {
    const CurveLoop outline =
        CurveLoop::polygon({from, from + XYZ(size.x, 0, 0), from + XYZ(size.x, size.y, 0), from + XYZ(0, size.y, 0)});
    return addPrism(document, family, outline, {0, 0, size.z}, visibility);
}

FamilySymbol& addDoorOrWindowFamily(ADocument& document, ElementId category, double width, double height) {
    Family& family =
        createEmptyFamilyOfCategoryInDocument(document, category, category == OST_Doors ? "Door" : "Window");
    // The opening is drawn in a vertical plane, a foot in front of the wall's location line, and extruded through the
    // wall.
    const double halfWidth = width / 2;
    const CurveLoop outline = CurveLoop::polygon(
        {{-halfWidth, -1, 0}, {halfWidth, -1, 0}, {halfWidth, -1, height}, {-halfWidth, -1, height}});
    ExtrusionElem& opening = addPrism(document, family, outline, {0, 2, 0});
    opening.setCutting(true);
    mustWork(voidElementForIFC(document, opening.getId(), findHostWallInFamily(family)->getId()));
    addBox(document, family, {-halfWidth, -0.1, 0}, {width, 0.2, height});
    return *document.getElementAs<FamilySymbol>(family.collectExistingMasterIds()[0]);
}
