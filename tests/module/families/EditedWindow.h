// A document in which a window family is being edited, as KIVDataAPI needs it.
#pragma once

#include <gtest/gtest.h>

#include "KIVDataAPI.h"
#include "host/elements/annotation/Dimensions.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/NewFamily.h"
#include "host/elements/sketch/Sketch.h"

struct EditedWindow {
    ADocument document;
    Family& family = createEmptyFamilyOfCategoryInDocument(document, OST_Windows, "Window");
    const ElementId style = document.add(std::make_unique<DimensionStyle>("Plain")).getId();
    const ElementId ground = createNewSketchPlane(document, Plane()).getId();

    EditedWindow() { EXPECT_EQ(document.setOwnerFamilyId(family.getId()), 0); }

    const GenSweep& form(ElementId id) const { return *document.getElementAs<GenSweep>(id); }
    // Adds a block that extends from `at` by 4 ft along x, 3 ft along y and 2 ft upwards. Returns its id.
    ElementId addBlock(bool isVoid = kSolid, const XYZ& at = {}) {
        ElementId made;
        EXPECT_EQ(KIVDataAPI::createExtrusion(&document, ground, isVoid, {rectangle(at, 4, 3)}, 2, &made), 0);
        return made;
    }
    static CurveLoop rectangle(const XYZ& corner, double width, double depth) {
        return CurveLoop::polygon(
            {corner, corner + XYZ(width, 0, 0), corner + XYZ(width, depth, 0), corner + XYZ(0, depth, 0)});
    }
};
