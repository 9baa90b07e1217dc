// Small components that need no files: doors, windows, and a table of two boxes.
#pragma once

#include "host/document/model/BuiltInCategories.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"

// Throws. All sizes are our own here: whatever fails is a mistake of ours, and a building that lacks a
// door would hide it.
void mustWork(Err err);

// What an outline leaves behind on its way.
ExtrusionElem& addPrism(ADocument& document, const Family& family, const CurveLoop& outline, const XYZ& way,
                        const FamElemVisibility& visibility = FamElemVisibility(true));
// A box with one corner at a place of its family.
ExtrusionElem& addBox(ADocument& document, const Family& family, const XYZ& from, const XYZ& size,
                      const FamElemVisibility& visibility = FamElemVisibility(true));

// A foot of 1 x 1 x 3 and a top of 4 x 2 x 0.5 above it.
struct TableFamily {
    explicit TableFamily(ADocument& document, ElementId category = OST_Furniture)
        : family(document.add(std::make_unique<Family>("Table", category))),
          foot(addBox(document, family, {0, 0, 0}, {1, 1, 3})), top(addBox(document, family, {0, 0, 3}, {4, 2, 0.5})),
          symbol(family.createSymbol("Small")) {}

    static constexpr double kVolume = 3 + 4;

    Family& family;
    ExtrusionElem &foot, &top;
    FamilySymbol& symbol;
};

// A door or window with its lower edge's middle at the origin of its family. Its leaf is 0.2 thick.
FamilySymbol& addInsert(ADocument& document, ElementId category, double width, double height);
