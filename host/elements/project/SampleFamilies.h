// Small components that need no files: doors, windows, and a table of two boxes.
#pragma once

#include "host/document/model/BuiltInCategories.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"

// Throws if there is an error. Samples have fixed sizes, so an error is a mistake in the code.
void mustWork(Err err);

// Adds a prism to the family. `extrusion` must be perpendicular to the plane of the outline.
ExtrusionElem& addPrism(ADocument& document, const Family& family, const CurveLoop& outline, const XYZ& extrusion,
                        const FamElemVisibility& visibility = FamElemVisibility(true));
// Adds a box with one corner at `from`, in the family's coordinates.
ExtrusionElem& addBox(ADocument& document, const Family& family, const XYZ& from, const XYZ& size,
                      const FamElemVisibility& visibility = FamElemVisibility(true));

// A table with a foot of 1 x 1 x 3, and a top of 4 x 2 x 0.5 above it.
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

// Makes a door or window with a leaf 0.2 feet thick. The family's origin is at the middle of the leaf's lower edge.
FamilySymbol& addDoorOrWindowFamily(ADocument& document, ElementId category, double width, double height);
