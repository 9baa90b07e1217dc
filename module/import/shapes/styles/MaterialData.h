// The appearance that styles give to a material.
#pragma once

#include <optional>

#include "host/document/display/Styles.h"
#include "module/import/shapes/ImportData.h"

// Members without a value leave the material's own values unchanged.
struct MaterialAppearance {
    std::optional<PackedColor> color;
    std::optional<float> transparency, smoothness;    // as in Material
    std::optional<int> shininess;
    std::optional<ElementId> cutPattern;
    PackedColor cutPatternColor = 0;    // only used with a pattern
    // Distinguishes materials without a colour from coloured ones of the same name.
    std::optional<bool> isColoured;

    bool isEmpty() const { return *this == MaterialAppearance(); }
    void applyTo(Material& material) const;
    // Adds the values that only the other one has. Returns false, and changes nothing, if the two contradict each
    // other.
    bool merge(const MaterialAppearance& other);
    friend auto operator<=>(const MaterialAppearance&, const MaterialAppearance&) = default;
};

struct IFCImportMaterialData final : IFCImportData {
    MaterialAppearance appearance;
};
