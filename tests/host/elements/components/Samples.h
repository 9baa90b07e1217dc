// Small components for tests: doors, windows and a table of two boxes.
#pragma once

#include "host/document/model/BuiltInCategories.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/NewFamily.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Sketch.h"

// A box with one corner at the origin of its family, and the height where it starts.
inline ExtrusionElem& addBox(ADocument& document, const Family& family, const XYZ& from, const XYZ& size,
                             const FamElemVisibility& visibility = FamElemVisibility(true)) {
    const CurveLoop outline[] = {CurveLoop::polygon({from, from + XYZ(size.x, 0, 0), from + XYZ(size.x, size.y, 0), from + XYZ(0, size.y, 0)})};
    Sketch* sketch = createSketchForCurveLoops(document, outline);
    ExtrusionElem& box = document.add(std::make_unique<ExtrusionElem>(sketch->getId(), 0, size.z));
    sketch->setUserId(box.getId());
    registerElementWithFamily(document, family.getId(), box.getId(), visibility);
    return box;
}

// A foot of 1 x 1 x 3 and a top of 4 x 2 x 0.5 above it.
struct TableFamily {
    explicit TableFamily(ADocument& document, ElementId category = OST_Furniture)
        : family(document.add(std::make_unique<Family>("Table", category))), foot(addBox(document, family, {0, 0, 0}, {1, 1, 3})),
          top(addBox(document, family, {0, 0, 3}, {4, 2, 0.5})), symbol(family.createSymbol("Small")) {}

    static constexpr double kVolume = 3 + 4;

    Family& family;
    ExtrusionElem &foot, &top;
    FamilySymbol& symbol;
};

// A door or window with its lower edge's middle at the origin of its family. Its leaf is 0.2 thick.
inline FamilySymbol& addInsert(ADocument& document, ElementId category, double width, double height) {
    Family& family = createEmptyFamilyOfCategoryInDocument(document, category, category == OST_Doors ? "Door" : "Window");
    // An opening drawn upright, a foot before the wall, and carried through it.
    const double side = width / 2;
    const CurveLoop outline[] = {CurveLoop::polygon({{-side, -1, 0}, {side, -1, 0}, {side, -1, height}, {-side, -1, height}})};
    Sketch* sketch = createSketchForCurveLoops(document, outline);
    ExtrusionElem& hole = document.add(std::make_unique<ExtrusionElem>(sketch->getId(), 0, sketch->getNorm().y * 2));
    sketch->setUserId(hole.getId());
    hole.setCutting(true);
    registerElementWithFamily(document, family.getId(), hole.getId());
    EXPECT_EQ(voidElementForIFC(document, hole.getId(), findHostWallInFamily(family)->getId()), 0);
    addBox(document, family, {-side, -0.1, 0}, {width, 0.2, height});
    return *document.getElementAs<FamilySymbol>(family.collectExistingMasterIds()[0]);
}
