// What the styles of a material say of its look.
#pragma once

#include <optional>

#include "host/document/display/Styles.h"
#include "module/import/shapes/ImportData.h"

// Only what is set changes a material.
struct MaterialLook {
    std::optional<PackedColor> color;
    std::optional<float> transparency, smoothness;    // as in Material
    std::optional<int> shininess;
    std::optional<ElementId> cutPattern;
    PackedColor cutPatternColor = 0;    // counts with a pattern
    // Tells layers without any colour from painted ones of the same name.
    std::optional<bool> isColoured;

    bool isEmpty() const { return *this == MaterialLook(); }
    void applyTo(Material& material) const;
    // Takes over what the other says besides. False, with nothing changed, when the two differ in something.
    bool merge(const MaterialLook& other);
    friend auto operator<=>(const MaterialLook&, const MaterialLook&) = default;
};

struct IFCImportMaterialData final : IFCImportData {
    MaterialLook look;
};
